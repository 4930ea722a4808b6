import { holdsBlocks, isBlankText, isBreak, leavesOf } from '../dom';

/** A break that ends a line is not seen in a mail, while the engine shows the line that it begins. */
export function dropLastBreaks(body: HTMLElement): void {
  for (const line of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6')) {
    if (holdsBlocks(line)) continue;
    const last = leavesOf(line).findLast((leaf) => !isBlankText(leaf));
    if (isBreak(last)) last.remove();
  }
}
