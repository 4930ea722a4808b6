import { containsBlocks, isBlankText, isBreak, getLeaves } from '../dom';

/** Removes line breaks at the end of lines: they are invisible in a mail, but the editor would show an empty line. */
export function removeTrailingBreaks(body: HTMLElement): void {
  for (const line of body.querySelectorAll<HTMLElement>('p,div,h1,h2,h3,h4,h5,h6')) {
    if (containsBlocks(line)) continue;
    const last = getLeaves(line).findLast((leaf) => !isBlankText(leaf));
    if (isBreak(last)) last.remove();
  }
}
