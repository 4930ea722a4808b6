/** Distance to an end, in px, within which the view counts as being at that end. */
export const SCROLL_EDGE_THRESHOLD = 2;
export const DEFAULT_SCROLL_STEP_RATIO = 0.7;
const BUTTON_SIZE = 48;
export const BUTTON_HALF = BUTTON_SIZE / 2;

export interface ScrollState {
  contentWidth: number;
  containerWidth: number;
  scrollX: number;
}

const maxOffset = ({ contentWidth, containerWidth }: ScrollState): number =>
  Math.max(contentWidth - containerWidth, 0);

export const clampOffset = (scroll: ScrollState, offset = scroll.scrollX): number =>
  Math.min(Math.max(offset, 0), maxOffset(scroll));

/** The sides on which content is hidden. */
export function getHiddenSides(scroll: ScrollState): { left: boolean; right: boolean } {
  const end = maxOffset(scroll);
  const isScrollable = scroll.containerWidth > 0 && end > SCROLL_EDGE_THRESHOLD;
  return {
    left: isScrollable && scroll.scrollX > SCROLL_EDGE_THRESHOLD,
    right: isScrollable && scroll.scrollX < end - SCROLL_EDGE_THRESHOLD,
  };
}
