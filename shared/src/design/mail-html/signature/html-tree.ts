import { escapeHtml } from '../sanitize/escape-html';
import { decodeEntities } from '../sanitize/named-entities';
import { readOpeningTag, type TagAttribute } from '../sanitize/tag-reader';
import { escapeAttr } from './canonical-rows';

export interface SignatureHtmlNode {
  /** Lower-cased; "#text" for text, "#root" for the whole input. */
  tag: string;
  attrs: Record<string, string>;
  children: SignatureHtmlNode[];
  text: string;
  /** Source with and without the element's own tags. */
  outer: string;
  inner: string;
  start: number;
  contentStart: number;
}

export interface ScannedTag {
  name: string;
  start: number;
  end: number;
  closing: boolean;
  selfClosing: boolean;
  attrs: Record<string, string>;
}

export const VOID_TAGS = new Set(
  'area base br col embed hr img input link meta param source track wbr'.split(' '),
);
const WRITTEN = { nbsp: '\u00A0', lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' };

/** Undoes the writer's escaping, and that of others: as text, what is left of it would be escaped again. */
export const unescapeHtml = (text: string): string => decodeEntities(text, WRITTEN);

function parseAttrs(attributes: TagAttribute[]): Record<string, string> {
  const attrs: Record<string, string> = Object.create(null) as Record<string, string>;
  for (const { name, value } of attributes) attrs[name] ??= unescapeHtml(value ?? '');
  return attrs;
}

/** The tags of a text. A name that goes on otherwise, as in <john@acme.com>, begins no tag. */
export function scanTags(html: string): ScannedTag[] {
  const tags: ScannedTag[] = [];
  const opening = /<(\/?)([a-z][a-z\d:-]*)(?=[\s/>])/gi;
  for (let found = opening.exec(html); found; found = opening.exec(html)) {
    const closing = found[1] === '/';
    const tag = closing ? undefined : readOpeningTag(html, found.index);
    const end = tag ? (tag.closed ? tag.end : 0) : html.indexOf('>', found.index) + 1;
    if (!end) continue;
    opening.lastIndex = end;
    tags.push({
      name: (found[2] ?? '').toLowerCase(),
      start: found.index,
      end,
      closing,
      selfClosing: html[end - 2] === '/',
      attrs: parseAttrs(tag?.attributes ?? []),
    });
  }
  return tags;
}

const makeNode = (tag: string, start: number, contentStart: number): SignatureHtmlNode => ({
  tag,
  attrs: {},
  children: [],
  text: '',
  outer: '',
  inner: '',
  start,
  contentStart,
});

/** A parse tree of any text whatever. Every element knows its own source, so that it can be kept unchanged. */
export function parseHtml(html: string): SignatureHtmlNode {
  const root = { ...makeNode('#root', 0, 0), outer: html, inner: html };
  const open = [root];
  const innermost = () => open.at(-1) ?? root;
  const addText = (from: number, to: number) => {
    if (to <= from) return;
    const source = html.slice(from, to);
    innermost().children.push({
      ...makeNode('#text', from, from),
      text: unescapeHtml(source),
      outer: source,
    });
  };
  const close = (from: number, innerEnd: number, outerEnd: number) => {
    for (const node of open.splice(from)) {
      node.inner = html.slice(node.contentStart, innerEnd);
      node.outer = html.slice(node.start, outerEnd);
    }
  };

  let done = 0;
  for (const tag of scanTags(html)) {
    addText(done, tag.start);
    done = tag.end;
    if (tag.closing) {
      const match = open.findLastIndex((node) => node.tag === tag.name);
      if (match > 0) close(match, tag.start, tag.end);
      continue;
    }
    const node = {
      ...makeNode(tag.name, tag.start, tag.end),
      attrs: tag.attrs,
      outer: html.slice(tag.start, tag.end),
    };
    innermost().children.push(node);
    if (!tag.selfClosing && !VOID_TAGS.has(tag.name)) open.push(node);
  }
  addText(done, html.length);
  close(1, html.length, html.length);
  return root;
}

export const serializeNodes = (nodes: SignatureHtmlNode[]): string =>
  nodes
    .map(({ tag, attrs, children, text }) => {
      if (tag === '#text') return escapeHtml(text);
      const written = Object.entries(attrs).map(([name, value]) => ` ${name}="${escapeAttr(value)}"`);
      const start = `<${tag}${written.join('')}`;
      return VOID_TAGS.has(tag) ? `${start} />` : `${start}>${serializeNodes(children)}</${tag}>`;
    })
    .join('');

/** Every element below these nodes, depth first in document order. */
export function elementsIn(nodes: SignatureHtmlNode[]): SignatureHtmlNode[] {
  return nodes.flatMap((node) => (node.tag === '#text' ? [] : [node, ...elementsIn(node.children)]));
}
