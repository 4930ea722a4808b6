import { balanceHtml } from './balance-html';
import { elementsIn, scanTags, type SignatureHtmlNode } from './html-tree';
import { DEFAULT_SIGNATURE_IMAGE_WIDTH, DEFAULT_SPACER_HEIGHT } from './limits';
import type {
  SignatureAlignment,
  SignatureBlock,
  SignatureImageBlock,
  SignatureRatio,
  SignatureSide,
} from './signature-block';
import { htmlToSignaturePlainText } from './signature-plain-text';

const INLINE_OK = new Set('br strong b em i u s span font a small sub sup p div'.split(' '));
/**
 * Image styles that an image row sets itself or that have no visible effect. Images with other styles are preserved as
 * HTML.
 */
const IMAGE_STYLE =
  /^(?:display|(?:max-|min-)?(?:width|height)|border(?:-width|-style)?|outline|text-decoration|vertical-align)$/;
export const STYLE_COLOR_RE = /(?:^|;)\s*color\s*:\s*#[\da-f]{3,8}/i;
export const STYLE_FONT_SIZE_RE = /font-size\s*:\s*\d+px/i;

type Cell = Pick<SignatureHtmlNode, 'attrs' | 'children' | 'inner'>;

const isImage = (node: SignatureHtmlNode): boolean => node.tag === 'img';
const isCell = (node: SignatureHtmlNode): boolean => node.tag === 'td' || node.tag === 'th';
const pixels = (style: string | undefined, name: string): number | undefined => {
  const digits = new RegExp(`${name}\\s*:\\s*(\\d+)px`, 'i').exec(style ?? '')?.[1];
  return digits === undefined ? undefined : Number(digits);
};

function readAlign({ align = '', style = '' }: Record<string, string>): SignatureAlignment {
  const own = align.trim().toLowerCase();
  const value =
    own === 'center' || own === 'right' ? own : /text-align\s*:\s*([a-z]+)/i.exec(style)?.[1]?.toLowerCase();
  return value === 'center' || value === 'right' ? value : 'left';
}

/** Moves colour and size from the cell to its text, because the cell is written without them. */
function addCellStyle(html: string, style = ''): string {
  const declarations = [STYLE_COLOR_RE, STYLE_FONT_SIZE_RE].flatMap((pattern) => {
    const declaration = pattern.exec(style)?.[0].replace(/^;?\s*/, '');
    return declaration ? [`${declaration};`] : [];
  });
  if (declarations.length === 0 || !html.trim()) return html;
  const element = /<(?!\/?(?:a|b|br|em|i|s|span|strong|u)[\s/>])/i.test(html) ? 'div' : 'span';
  return `<${element} style="${declarations.join('')}">${html}</${element}>`;
}

export const withAlign = (html: string, align: SignatureAlignment): string =>
  align === 'left' ? html : `<div align="${align}">${html}</div>`;

/** Parses a cell as text if it only contains text elements, otherwise as preserved HTML. */
export function parseTextCell({
  attrs,
  inner,
}: Pick<Cell, 'attrs' | 'inner'>): SignatureBlock & { type: 'text' | 'raw' } {
  const align = readAlign(attrs);
  const source = balanceHtml(inner);
  const html = addCellStyle(source, attrs['style']);
  return scanTags(source).every((tag) => INLINE_OK.has(tag.name))
    ? { type: 'text', text: htmlToSignaturePlainText(inner), rawHtml: html, align }
    : { type: 'raw', html: withAlign(html, align) };
}

function readImageWidth({ width = '', style }: Record<string, string>): number {
  const digits = width.replace(/\D/g, '');
  return digits ? Number(digits) : (pixels(style, 'width') ?? DEFAULT_SIGNATURE_IMAGE_WIDTH);
}

/** The image of a cell, if it is the only visible content and has no unsupported styles. */
function findOnlyImage({ children, inner, attrs }: Cell): SignatureImageBlock | undefined {
  const elements = elementsIn(children);
  const [image, another] = elements.filter(isImage);
  if (!image || another || readAlign(attrs) !== 'left' || htmlToSignaturePlainText(inner)) return undefined;
  const styles = (image.attrs['style'] ?? '').split(';').filter((declaration) => declaration.trim());
  if (!styles.every((declaration) => IMAGE_STYLE.test(declaration.split(':')[0]?.trim().toLowerCase() ?? '')))
    return undefined;
  const href = elements.find((node) => node.tag === 'a')?.attrs['href'];
  return {
    type: 'image',
    src: image.attrs['src'] ?? '',
    alt: image.attrs['alt'] ?? '',
    width: readImageWidth(image.attrs),
    ...(href ? { href } : {}),
  };
}

const parseImageCell = (cell: Cell): SignatureBlock => findOnlyImage(cell) ?? parseTextCell(cell);

function readSide(cell: SignatureHtmlNode): SignatureSide {
  const image = findOnlyImage(cell);
  if (image) return image;
  const block = parseTextCell(cell);
  return block.type === 'text'
    ? block
    : { type: 'text', text: htmlToSignaturePlainText(block.html), rawHtml: block.html, align: 'left' };
}

function readRatio(width = ''): SignatureRatio {
  const share = width.includes('%') ? Number(width.replace(/\D/g, '')) : 50;
  if (share && share <= 40) return '1:3';
  return share >= 60 ? '3:1' : '1:1';
}

function parseColumnsCell(cell: SignatureHtmlNode): SignatureBlock {
  const table = elementsIn(cell.children).find((node) => node.tag === 'table');
  const rows = elementsIn(table?.children ?? []).filter((node) => node.tag === 'tr');
  const [left, right, ...others] = rows[0]?.children.filter(isCell) ?? [];
  const furtherCells = [...others, ...rows.slice(1)];
  const hasFurtherContent = furtherCells.some(
    (node) => elementsIn([node]).some(isImage) || htmlToSignaturePlainText(node.inner),
  );
  if (!left || hasFurtherContent) return parseTextCell(cell);
  if (!right) return parseImageCell(left);
  return {
    type: 'columns',
    ratio: readRatio(left.attrs['width']),
    left: readSide(left),
    right: readSide(right),
  };
}

/** Parses a cell of the root table to a block. */
export function parseBlockCell(cell: SignatureHtmlNode): SignatureBlock {
  switch (cell.attrs['data-sig']?.toLowerCase()) {
    case 'divider':
      return { type: 'divider' };
    case 'spacer':
      return { type: 'spacer', height: pixels(cell.attrs['style'], 'height') ?? DEFAULT_SPACER_HEIGHT };
    case 'columns':
      return parseColumnsCell(cell);
    case 'text':
      return parseTextCell(cell);
    default:
      return parseImageCell(cell);
  }
}
