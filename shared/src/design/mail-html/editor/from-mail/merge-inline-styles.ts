import { containsBlocks, wrap } from '../dom';
import { getTagStyle } from './tag-style';
import { readStyle, styleOf, writeStyle, type Style } from '../style';
import { isLight } from '../nodes/bold-weight';
import { isButton } from '../nodes/inline-marks';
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
  /** The weight of bold text if `<strong>` would have another one. */
  boldWeight?: string | undefined;
  style: Style;
}

/** Whether `<strong>` inside of an element has the given weight: in light text it has only a normal one. */
function isStrongWeight(weight: string, element: Element): boolean {
  if (!/^(?:bold|700)/.test(weight)) return false;
  for (let box = element.parentElement; box; box = box.parentElement) {
    const outer = styleOf(box).get('font-weight');
    if (outer) return !isLight(outer);
  }
  return true;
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
  const weight = own.get('font-weight');
  extractMarks(own, marks);
  const isBold = weight && marks.has('strong');
  const boldWeight = isBold ? (isStrongWeight(weight, element) ? undefined : weight) : inherited.boldWeight;
  const size = nestedSize(inherited.style.get('font-size'), own.get('font-size'));
  if (size) own.set('font-size', size);
  return { ...inherited, marks, boldWeight, style: new Map([...inherited.style, ...own]) };
}

function wrapLeaf(leaf: ChildNode, { link, marks, boldWeight, style }: InlineFormatting): ChildNode {
  const page = leaf.ownerDocument ?? document;
  const wrappers = [...marks].toSorted().map((name) => {
    const element = page.createElement(name);
    if (name === 'strong' && boldWeight) element.setAttribute('style', `font-weight:${boldWeight}`);
    return element;
  });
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

/**
 * Marks every second button of a line: neighbours with the same address and style would otherwise become one button.
 */
function separateButtons(line: HTMLElement): void {
  for (const [index, link] of line.querySelectorAll('a[href]').entries())
    if (index % 2 && isButton(link.getAttribute('style'))) link.setAttribute('data-second', '');
}

/** Merges nested inline elements, so that each text has at most one style, inside of at most one link. */
export function mergeInlineStyles(body: HTMLElement): void {
  for (const line of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6'))
    if (line.firstElementChild && !containsBlocks(line)) {
      separateButtons(line);
      line.replaceChildren(...flatten(line, { marks: new Set(), style: new Map() }));
    }
}
