/*
 * Reads HTML of any quality into a tree and writes trees back. scanTags finds the tags and their
 * offsets; parseHtml walks through them with a stack of open elements and treats whatever lies
 * between them as text. Nodes keep both decoded values and slices of their source, so a caller can
 * either preserve an element as it was or build it anew with serializeNodes. Nothing is rejected:
 * stray end tags are ignored, and open elements are closed at the end of the input.
 */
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
  /** The source with and without the tags of the element. */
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
const ESCAPED_ENTITIES = { nbsp: '\u00A0', lt: '<', gt: '>', quot: '"', apos: "'", amp: '&' };

/** Decodes all entities, also those of other programs: remaining ones would be escaped twice when written again. */
export const unescapeHtml = (text: string): string => decodeEntities(text, ESCAPED_ENTITIES);

function parseAttrs(attributes: TagAttribute[]): Record<string, string> {
  // Without a prototype, an attribute named like an inherited member, such as "constructor", is
  // not mistaken for one that is already set.
  const attrs: Record<string, string> = Object.create(null) as Record<string, string>;
  // The first of several attributes with the same name wins, as in browsers. One without a value
  // becomes ''.
  for (const { name, value } of attributes) attrs[name] ??= unescapeHtml(value ?? '');
  return attrs;
}

/** Finds all tags in a text. Addresses such as <john@acme.com> are not tags. */
export function scanTags(html: string): ScannedTag[] {
  const tags: ScannedTag[] = [];
  const tagStart = /<(\/?)([a-z][a-z\d:-]*)(?=[\s/>])/gi;
  for (let match = tagStart.exec(html); match; match = tagStart.exec(html)) {
    const closing = match[1] === '/';
    const openingTag = closing ? undefined : readOpeningTag(html, match.index);
    const end = openingTag ? openingTag.end : html.indexOf('>', match.index) + 1;
    // indexOf returns -1 if there is no ">", which makes the end 0. The search then goes on right
    // behind the tag name, so later tags are still found.
    const isIncomplete = openingTag?.closed === false || end === 0;
    if (isIncomplete) continue;
    // Continues behind the whole tag, so that a "<" inside an attribute value does not start
    // another one.
    tagStart.lastIndex = end;
    tags.push({
      name: (match[2] ?? '').toLowerCase(),
      start: match.index,
      end,
      closing,
      selfClosing: html[end - 2] === '/',
      attrs: parseAttrs(openingTag?.attributes ?? []),
    });
  }
  return tags;
}

const createNode = (tag: string, start: number, contentStart: number): SignatureHtmlNode => ({
  tag,
  attrs: {},
  children: [],
  text: '',
  outer: '',
  inner: '',
  start,
  contentStart,
});

/** Parses any text to a tree. Elements contain their source, so that it can be preserved. */
export function parseHtml(html: string): SignatureHtmlNode {
  const root = { ...createNode('#root', 0, 0), outer: html, inner: html };
  const open = [root];
  const innermost = () => open.at(-1) ?? root;
  const addText = (from: number, to: number) => {
    if (to <= from) return;
    const source = html.slice(from, to);
    innermost().children.push({
      ...createNode('#text', from, from),
      text: unescapeHtml(source),
      outer: source,
    });
  };
  // Removes the element at this index and everything opened after it. In `<div><b>x</div>` the end
  // of the div therefore closes the b too.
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
      // Index 0 is the root, which no tag may close, and -1 means that no such element is open.
      if (match > 0) close(match, tag.start, tag.end);
      continue;
    }
    const node = {
      ...createNode(tag.name, tag.start, tag.end),
      attrs: tag.attrs,
      outer: html.slice(tag.start, tag.end),
    };
    // Void and self-closing elements join the tree but not the stack, so what follows becomes
    // their sibling, and their outer stays the tag alone.
    innermost().children.push(node);
    if (!tag.selfClosing && !VOID_TAGS.has(tag.name)) open.push(node);
  }
  addText(done, html.length);
  // Starts at 1 because the root already has its source.
  close(1, html.length, html.length);
  return root;
}

/**
 * Uses the tag, attributes and children, not the stored source, so changes to `outer` or `inner`
 * have no effect on the result.
 */
export const serializeNodes = (nodes: SignatureHtmlNode[]): string =>
  nodes
    .map(({ tag, attrs, children, text }) => {
      if (tag === '#text') return escapeHtml(text);
      const written = Object.entries(attrs).map(([name, value]) => ` ${name}="${escapeAttr(value)}"`);
      const start = `<${tag}${written.join('')}`;
      return VOID_TAGS.has(tag) ? `${start} />` : `${start}>${serializeNodes(children)}</${tag}>`;
    })
    .join('');

/** All elements in these nodes, in document order. */
export function elementsIn(nodes: SignatureHtmlNode[]): SignatureHtmlNode[] {
  return nodes.flatMap((node) => (node.tag === '#text' ? [] : [node, ...elementsIn(node.children)]));
}
