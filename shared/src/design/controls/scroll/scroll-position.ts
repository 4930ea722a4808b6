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

export const clampOffset = (record: ScrollState, offset = record.scrollX): number =>
  Math.min(Math.max(offset, 0), maxOffset(record));

/** The sides on which content is hidden. */
export function getHiddenSides(record: ScrollState): { left: boolean; right: boolean } {
  const end = maxOffset(record);
  const isScrollable = record.containerWidth > 0 && end > SCROLL_EDGE_THRESHOLD;
  return {
    left: isScrollable && record.scrollX > SCROLL_EDGE_THRESHOLD,
    right: isScrollable && record.scrollX < end - SCROLL_EDGE_THRESHOLD,
  };
}
