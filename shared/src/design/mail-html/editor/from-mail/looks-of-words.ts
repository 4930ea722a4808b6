import { holdsBlocks, wrap } from '../dom';
import { styleOfTag } from './style-of-tag';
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

/** What the inline elements around a word give it. */
interface Look {
  link?: HTMLElement;
  marks: ReadonlySet<string>;
  style: Style;
}

/** Formats that the toolbar has are marks and no style, so that it can take them off. */
function takeMarks(style: Style, marks: Set<string>): void {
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

function lookWithin(element: HTMLElement, around: Look): Look {
  const name = element.localName;
  if (name === 'a' && element.hasAttribute('href')) {
    // A link has a colour of its own, whatever it stands in.
    const style = new Map([...around.style].filter(([property]) => property !== 'color'));
    return { ...around, link: element, style };
  }
  const marks = new Set(around.marks);
  const mark = MARKS[name];
  if (mark) marks.add(mark);
  const own = new Map([...readStyle(styleOfTag(element)), ...styleOf(element)]);
  takeMarks(own, marks);
  const size = nestedSize(around.style.get('font-size'), own.get('font-size'));
  if (size) own.set('font-size', size);
  return { ...around, marks, style: new Map([...around.style, ...own]) };
}

function inLook(leaf: ChildNode, { link, marks, style }: Look): ChildNode {
  const page = leaf.ownerDocument ?? document;
  const around = [...marks].toSorted().map((name) => page.createElement(name));
  if (style.size) {
    const look = page.createElement('span');
    look.setAttribute('style', writeStyle(style));
    around.push(look);
  }
  if (link) around.push(link.cloneNode() as HTMLElement);
  return around.reduce<ChildNode>((node, element) => wrap([node], element), leaf);
}

function spread(parent: HTMLElement, look: Look): ChildNode[] {
  return Array.from(parent.childNodes).flatMap((node) => {
    if (!(node instanceof HTMLElement) || node.matches('br,img')) return [inLook(node, look)];
    if (node.dataset['untouched'] === undefined) return spread(node, lookWithin(node, look));
    node.replaceChildren(...spread(node, look));
    return [node];
  });
}

/** Each word has one look, merged from the inline elements around it, and one link around that. */
export function looksOfWords(body: HTMLElement): void {
  for (const line of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6'))
    if (line.firstElementChild && !holdsBlocks(line))
      line.replaceChildren(...spread(line, { marks: new Set(), style: new Map() }));
}
