import { containsBlocks, wrap } from '../dom';
import { getTagStyle } from './tag-style';
import { readStyle, styleOf, writeStyle, type Style } from '../style';
import { nestedSize } from './nested-size';

const MARKS: Readonly<Record<string, string>> = {
  b: 'strong',
  cite: 'em',
  del: 's',
  dfn: 'em',
  em: 'em',
  i: 'em',
  ins: 'u',
  s: 's',
  strike: 's',
  strong: 'strong',
  u: 'u',
  var: 'em',
};

/** The merged formatting of all inline elements around a text. */
interface InlineFormatting {
  link?: HTMLElement;
  marks: ReadonlySet<string>;
  style: Style;
}

/** Converts styles such as bold to marks, so that the toolbar can remove them. */
function extractMarks(style: Style, marks: Set<string>): void {
  const weight = style.get('font-weight') ?? '';
  if (/^(?:bold|[6-9]00)/.test(weight)) {
    marks.add('strong');
    style.delete('font-weight');
  } else if (weight) marks.delete('strong');
  const slant = style.get('font-style') ?? '';
  if (/^(?:italic|oblique)/.test(slant)) {
    marks.add('em');
    style.delete('font-style');
  } else if (slant) marks.delete('em');
  const line = `${style.get('text-decoration') ?? ''} ${style.get('text-decoration-line') ?? ''}`;
  if (line.includes('underline')) marks.add('u');
  if (line.includes('line-through')) marks.add('s');
  style.delete('text-decoration');
  style.delete('text-decoration-line');
}

function addElement(element: HTMLElement, inherited: InlineFormatting): InlineFormatting {
  const name = element.localName;
  if (name === 'a' && element.hasAttribute('href')) {
    // Links do not inherit the text colour.
    const style = new Map([...inherited.style].filter(([property]) => property !== 'color'));
    return { ...inherited, link: element, style };
  }
  const marks = new Set(inherited.marks);
  const mark = MARKS[name];
  if (mark) marks.add(mark);
  const own = new Map([...readStyle(getTagStyle(element)), ...styleOf(element)]);
  extractMarks(own, marks);
  const size = nestedSize(inherited.style.get('font-size'), own.get('font-size'));
  if (size) own.set('font-size', size);
  return { ...inherited, marks, style: new Map([...inherited.style, ...own]) };
}

function wrapLeaf(leaf: ChildNode, { link, marks, style }: InlineFormatting): ChildNode {
  const page = leaf.ownerDocument ?? document;
  const wrappers = [...marks].toSorted().map((name) => page.createElement(name));
  if (style.size) {
    const span = page.createElement('span');
    span.setAttribute('style', writeStyle(style));
    wrappers.push(span);
  }
  if (link) wrappers.push(link.cloneNode() as HTMLElement);
  return wrappers.reduce<ChildNode>((node, element) => wrap([node], element), leaf);
}

function flatten(parent: HTMLElement, formatting: InlineFormatting): ChildNode[] {
  return Array.from(parent.childNodes).flatMap((node) => {
    if (!(node instanceof HTMLElement) || node.matches('br,img')) return [wrapLeaf(node, formatting)];
    if (node.dataset['untouched'] === undefined) return flatten(node, addElement(node, formatting));
    node.replaceChildren(...flatten(node, formatting));
    return [node];
  });
}

/** Merges nested inline elements, so that each text has at most one style, inside of at most one link. */
export function mergeInlineStyles(body: HTMLElement): void {
  for (const line of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6'))
    if (line.firstElementChild && !containsBlocks(line))
      line.replaceChildren(...flatten(line, { marks: new Set(), style: new Map() }));
}
