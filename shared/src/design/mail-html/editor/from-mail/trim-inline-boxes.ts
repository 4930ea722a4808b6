import { getLeaves, isBlankText } from '../dom';
import { styleOf } from '../style';

/**
 * Removes the invisible spaces at the start and end of buttons, as templates indent their text. The parser would keep them
 * instead of the visible space between two buttons.
 */
export function trimInlineBoxes(body: HTMLElement): void {
  for (const box of body.querySelectorAll<HTMLElement>('[style*="inline-" i]')) {
    if (!styleOf(box).get('display')?.startsWith('inline-')) continue;
    const leaves = getLeaves(box);
    while (leaves[0] && isBlankText(leaves[0])) leaves.shift()?.remove();
    while (leaves.at(-1) && isBlankText(leaves.at(-1) as ChildNode)) leaves.pop()?.remove();
    const [first, last] = [leaves[0], leaves.at(-1)];
    if (first instanceof Text) first.data = first.data.replace(/^[ \t\r\n\f]+/, '');
    if (last instanceof Text) last.data = last.data.replace(/[ \t\r\n\f]+$/, '');
  }
}
