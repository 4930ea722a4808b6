/** Within this distance of an end the view counts as being there. */
export const SCROLL_EDGE_THRESHOLD = 2;
export const DEFAULT_SCROLL_STEP_RATIO = 0.7;
const BUTTON_SIZE = 48;
export const BUTTON_HALF = BUTTON_SIZE / 2;

export interface ScrollRecord {
  contentWidth: number;
  containerWidth: number;
  scrollX: number;
}

const maxOffset = ({ contentWidth, containerWidth }: ScrollRecord): number =>
  Math.max(contentWidth - containerWidth, 0);

export const clampOffset = (record: ScrollRecord, offset = record.scrollX): number =>
  Math.min(Math.max(offset, 0), maxOffset(record));

/** On which sides there is more to see. */
export function hiddenSides(record: ScrollRecord): { left: boolean; right: boolean } {
  const most = maxOffset(record);
  const scrollable = record.containerWidth > 0 && most > SCROLL_EDGE_THRESHOLD;
  return {
    left: scrollable && record.scrollX > SCROLL_EDGE_THRESHOLD,
    right: scrollable && record.scrollX < most - SCROLL_EDGE_THRESHOLD,
  };
}
