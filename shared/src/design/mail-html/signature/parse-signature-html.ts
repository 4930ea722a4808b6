import { elementsIn, parseHtml, type SignatureHtmlNode } from './html-tree';
import { parseBlockCell, parseTextCell } from './read-cells';
import type { SignatureBlock } from './signature-block';
import { htmlToSignaturePlainText, looksLikeSignatureHtml } from './signature-plain-text';

const SECTIONS = new Set(['tbody', 'thead', 'tfoot']);

/** Parses HTML outside of the root table as one block. */
const foreignBlock = (html: string): SignatureBlock => parseTextCell({ inner: html, attrs: {} });

/** Parses content before or after the root table; ignores comments. */
const parseOutsideContent = (html: string): SignatureBlock[] =>
  htmlToSignaturePlainText(`<p>${html}</p>`) ||
  elementsIn(parseHtml(html).children).some(({ tag }) => tag === 'img')
    ? [foreignBlock(html.trim())]
    : [];

const isRow = (node: SignatureHtmlNode): boolean => node.tag === 'tr';

function rowsOf(table: SignatureHtmlNode): SignatureHtmlNode[] {
  const sections = table.children.filter((node) => SECTIONS.has(node.tag));
  return [...table.children.filter(isRow), ...sections.flatMap((node) => node.children.filter(isRow))];
}

/** Parses any stored signature: canonical form, other HTML or plain text. */
export function parseSignatureHtml(stored: string): SignatureBlock[] {
  const text = stored.trim();
  if (!text) return [];
  if (!looksLikeSignatureHtml(text))
    return [{ type: 'text', text: text.replaceAll('\\n', '\n'), align: 'left' }];
  const root = parseHtml(text).children.find((node) => node.tag === 'table' && node.attrs['data-sig-root']);
  const blocks = (root ? rowsOf(root) : [])
    .flatMap((row) => row.children.filter(({ tag }) => tag === 'td' || tag === 'th'))
    .map(parseBlockCell);
  if (!root || blocks.length === 0) return [foreignBlock(text)];
  return [
    ...parseOutsideContent(text.slice(0, root.start)),
    ...blocks,
    ...parseOutsideContent(text.slice(root.start + root.outer.length)),
  ];
}
