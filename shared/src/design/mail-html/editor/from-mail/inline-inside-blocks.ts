import { containsBlocks, isBlank, isBlock, getLeaves, renameElement, unwrap, wrap } from '../dom';
import { addStyle, styleOf, writeStyle } from '../style';
import { getTagStyle } from './tag-style';

const MARKS = 'a,b,strong,i,em,u,ins,s,strike,del';
/** Box properties of a link, which do not apply to its text. */
const BOX_PROPERTIES = /^(?:display|width|height|m(?:ax|in)-|padding|margin|border|background|box-|float)/;

/** The outermost inline element that contains a leaf within its line. */
function findOutermostInline(leaf: ChildNode, within: HTMLElement): ChildNode {
  let part = leaf;
  while (part.parentElement && part.parentElement !== within && !isBlock(part.parentElement))
    part = part.parentElement;
  return part;
}

/**
 * The style that a mark around blocks has for one of its parts. The blocks in between take precedence; their colour is
 * also needed if the mark has none, as links do not inherit it.
 */
function styleForPart(part: ChildNode, mark: HTMLElement): string {
  const style = new Map([...styleOf(mark)].filter(([name]) => !BOX_PROPERTIES.test(name)));
  const isOverridden = ([name]: readonly [string, string]) =>
    style.has(name) || (name === 'color' && mark.localName === 'a');
  const between: [string, string][][] = [];
  for (let box = part.parentElement; box && box !== mark; box = box.parentElement)
    between.unshift([...styleOf(box)].filter(isOverridden));
  for (const [name, value] of between.flat()) style.set(name, value);
  return writeStyle(style);
}

/** Replaces a link or mark around blocks by one around the text of each block. */
function moveInsideBlocks(mark: HTMLElement): void {
  const parts = getLeaves(mark)
    .filter((leaf) => leaf.nodeName === 'IMG' || !isBlank(leaf.textContent))
    .map((leaf) => findOutermostInline(leaf, mark));
  for (const part of new Set(parts)) {
    const wrapper = mark.cloneNode() as HTMLElement;
    const style = styleForPart(part, mark);
    if (style) wrapper.setAttribute('style', style);
    else wrapper.removeAttribute('style');
    wrap([part], wrapper);
  }
  unwrap(mark);
}

/** Converts `<a><h2>…</h2></a>` to `<h2><a>…</a></h2>`, as the schema only allows inline elements within lines. */
export function moveInlineInsideBlocks(body: HTMLElement): void {
  const elements = [...body.querySelectorAll<HTMLElement>(`${MARKS},span,font,small,big,label,abbr`)];
  for (const element of elements.filter(containsBlocks).toReversed())
    if (element.matches(MARKS)) moveInsideBlocks(element);
    else {
      const style = getTagStyle(element);
      if (style) addStyle(element, style);
      renameElement(element, 'div');
    }
}
