import { containsBlocks, isBlank, isBlock, getLeaves, renameElement, unwrap, wrap } from '../dom';
import { addStyle, readStyle, writeStyle } from '../style';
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

/** Replaces a link or mark around blocks by one around the text of each block. */
function moveInsideBlocks(mark: HTMLElement): void {
  const wrapper = mark.cloneNode() as HTMLElement;
  const style = [...readStyle(mark.getAttribute('style'))].filter(([name]) => !BOX_PROPERTIES.test(name));
  if (style.length) wrapper.setAttribute('style', writeStyle(style));
  else wrapper.removeAttribute('style');
  const parts = getLeaves(mark)
    .filter((leaf) => leaf.nodeName === 'IMG' || !isBlank(leaf.textContent))
    .map((leaf) => findOutermostInline(leaf, mark));
  for (const part of new Set(parts)) wrap([part], wrapper.cloneNode() as HTMLElement);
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
