import { firstBelow, scrollTo } from '@/design/controls/contents';

interface ScrollPosition {
  /** Index of the block at the top edge, and how many px of it are above the edge. */
  blockIndex: number;
  pxAbove: number;
}
const BLOCKS = 'h1,h2,h3,h4,h5,h6,p,li,tr,pre';
const savedPositions = new Map<string, ScrollPosition>();

/**
 * Stores the scroll position of a report until the client restarts. Not in px from the top, because text
 * outside the viewport has only an estimated height.
 */
export function saveScrollPosition(key: string, scroller: HTMLElement): void {
  const { top } = scroller.getBoundingClientRect();
  const blocks = scroller.querySelectorAll(BLOCKS);
  const blockIndex = firstBelow(blocks, top) - 1;
  const element = blocks[blockIndex];
  if (element && scroller.scrollTop > 0)
    savedPositions.set(key, { blockIndex, pxAbove: top - element.getBoundingClientRect().top });
  else savedPositions.delete(key);
}

export function restoreScrollPosition(key: string, scroller: HTMLElement): void {
  const position = savedPositions.get(key);
  const element = position && scroller.querySelectorAll(BLOCKS)[position.blockIndex];
  if (element) scrollTo(scroller, element, -position.pxAbove);
}
