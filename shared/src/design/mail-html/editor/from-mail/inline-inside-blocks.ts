import { holdsBlocks, isBlank, isBlock, leavesOf, renamed, unwrap, wrap } from '../dom';
import { addStyle, readStyle, writeStyle } from '../style';
import { styleOfTag } from './style-of-tag';

const MARKS = 'a,b,strong,i,em,u,ins,s,strike,del';
/** Properties of the link's own box, which blocks in it do not get. */
const BOX = /^(?:display|width|height|m(?:ax|in)-|padding|margin|border|background|box-|float)/;

/** The outermost inline element around a word within its line. */
function inlinePart(leaf: ChildNode, within: HTMLElement): ChildNode {
  let part = leaf;
  while (part.parentElement && part.parentElement !== within && !isBlock(part.parentElement))
    part = part.parentElement;
  return part;
}

/** Replaces a link or mark around blocks by one around the words of each block. */
function wrapWords(mark: HTMLElement): void {
  const words = mark.cloneNode() as HTMLElement;
  const style = [...readStyle(mark.getAttribute('style'))].filter(([name]) => !BOX.test(name));
  if (style.length) words.setAttribute('style', writeStyle(style));
  else words.removeAttribute('style');
  const parts = leavesOf(mark)
    .filter((leaf) => leaf.nodeName === 'IMG' || !isBlank(leaf.textContent))
    .map((leaf) => inlinePart(leaf, mark));
  for (const part of new Set(parts)) wrap([part], words.cloneNode() as HTMLElement);
  unwrap(mark);
}

/** HTML allows `<a><h2>…</h2></a>`; the document has inline elements only within lines. */
export function moveInlineInsideBlocks(body: HTMLElement): void {
  const around = [...body.querySelectorAll<HTMLElement>(`${MARKS},span,font,small,big,label,abbr`)];
  for (const element of around.filter(holdsBlocks).toReversed())
    if (element.matches(MARKS)) wrapWords(element);
    else {
      const style = styleOfTag(element);
      if (style) addStyle(element, style);
      renamed(element, 'div');
    }
}
