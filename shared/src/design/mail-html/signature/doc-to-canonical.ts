/*
 * Writes the editor's document as the HTML that is stored. docToCanonical drops empty paragraphs,
 * lets nodeToRow turn each remaining node into a row, and joins the rows inside the root table.
 * Text is escaped in marksToHtml before it reaches the row templates, which insert it as it is.
 * The list of warnings is created once per call and handed down, so unknown nodes and exceeded
 * limits end up in the same result.
 */
import { textOrEmpty } from '@/platform/read-value';
import { completeLink } from '../editor/complete-link';
import { escapeHtml } from '../sanitize/escape-html';
import {
  columnsRow,
  escapeAttr,
  imageMarkup,
  imageRow,
  LINK_STYLE,
  ROOT_CLOSING,
  ROOT_OPENING,
  ROW_DIVIDER,
  spacerRow,
  textRow,
} from './canonical-rows';
import { isWritableLink } from './is-writable-link';
import { MAX_SIGNATURE_BLOCKS, MAX_SIGNATURE_HTML_LENGTH, MAX_SIGNATURE_IMAGES } from './limits';
import type { SignatureDocNode } from './signature-doc';

/** Innermost first. */
const MARK_ELEMENTS = [
  ['strike', 's'],
  ['underline', 'u'],
  ['italic', 'em'],
  ['bold', 'strong'],
] as const;

/**
 * Wraps the text from the inside out in the order of MARK_ELEMENTS, whatever the order of the
 * marks on the node, with the link outermost. Bold, italic and a link give `<a><strong><em>`.
 */
function marksToHtml(node: SignatureDocNode): string {
  const marks = node.marks ?? [];
  let html = escapeHtml(node.text ?? '').replaceAll('\u00A0', '&nbsp;');
  for (const [type, element] of MARK_ELEMENTS) {
    if (marks.some((mark) => mark.type === type)) html = `<${element}>${html}</${element}>`;
  }
  const href = textOrEmpty(marks.find((mark) => mark.type === 'link')?.attrs?.['href']).trim();
  return isWritableLink(href) ? `<a href="${escapeAttr(href)}" style="${LINK_STYLE}">${html}</a>` : html;
}

/**
 * Inline nodes other than text and breaks are left out here without a warning.
 */
const inlineHtml = (paragraph: SignatureDocNode): string =>
  (paragraph.content ?? [])
    .map((node) => (node.type === 'hardBreak' ? '<br />' : node.type === 'text' ? marksToHtml(node) : ''))
    .join('');

/**
 * trim() also removes non-breaking spaces, so a paragraph of spaces and breaks counts as empty.
 */
const isEmptyParagraph = (node: SignatureDocNode): boolean =>
  node.type === 'paragraph' &&
  (node.content ?? []).every((child) => child.type !== 'text' || !child.text?.trim());

/** The link of an image; '' if it would run code, as a pasted one can. */
function imageHref(value: unknown): string {
  // completeLink only decides whether the link is kept; what is written is the address as it was
  // given.
  const href = textOrEmpty(value);
  return completeLink(href) ? href : '';
}

function layoutRow({ attrs = {}, content = [] }: SignatureDocNode): string {
  const logo = imageMarkup({
    src: textOrEmpty(attrs['imageSrc']),
    alt: textOrEmpty(attrs['imageAlt']),
    width: attrs['imageWidth'],
    href: imageHref(attrs['imageHref']),
  });
  // Paragraphs without content are dropped, so 'a', an empty one and 'b' become `a<br />b`.
  const lines = content.map(inlineHtml).filter((line) => line.trim());
  return columnsRow('1:3', logo, lines.join('<br />'));
}

function nodeToRow(node: SignatureDocNode, warnings: string[]): string {
  const attrs = node.attrs ?? {};
  switch (node.type) {
    case 'paragraph':
      return textRow(inlineHtml(node), attrs['textAlign']);
    case 'image':
      return imageRow({
        src: textOrEmpty(attrs['src']),
        alt: textOrEmpty(attrs['alt']),
        width: attrs['width'],
        href: imageHref(attrs['href']),
      });
    case 'signatureDivider':
      return ROW_DIVIDER;
    case 'signatureSpacer':
      return spacerRow(attrs['height']);
    case 'signatureLayout':
      return layoutRow(node);
    case 'signatureRaw':
      // Inserted without escaping, because the attribute already holds a whole row.
      return textOrEmpty(attrs['row']);
    default:
      warnings.push(`未识别的节点 ${node.type}，已忽略`);
      return '';
  }
}

/**
 * Converts the editor's document to the stored form. Exceeded limits only cause warnings; the HTML is always complete.
 */
export function docToCanonical(doc: SignatureDocNode): { html: string; warnings: string[] } {
  const warnings: string[] = [];
  const rows = (doc.content ?? [])
    .filter((node) => node && !isEmptyParagraph(node))
    .map((node) => nodeToRow(node, warnings))
    .filter(Boolean);
  // Without rows the result is '', not an empty root table, so an empty signature can be
  // recognised by its empty string.
  if (rows.length === 0) return { html: '', warnings };
  const html = ROOT_OPENING + rows.join('') + ROOT_CLOSING;
  if (rows.length > MAX_SIGNATURE_BLOCKS) warnings.push(`签名最多 ${MAX_SIGNATURE_BLOCKS} 个块`);
  // Counts in the finished HTML, so logos in layouts and images inside preserved rows are
  // included.
  if ((html.match(/<img/gi)?.length ?? 0) > MAX_SIGNATURE_IMAGES)
    warnings.push(`签名最多 ${MAX_SIGNATURE_IMAGES} 张图片`);
  if (html.length > MAX_SIGNATURE_HTML_LENGTH)
    warnings.push(`签名 HTML 超过 ${MAX_SIGNATURE_HTML_LENGTH} 字符`);
  return { html, warnings };
}
