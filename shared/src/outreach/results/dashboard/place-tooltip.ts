import { clamp } from './scale';

export const TOOLTIP_WIDTH = 148;
const INSET = 8;
const TITLE = 17;
const ROW = 18;
const GAP = 4;
const EDGE = 4;
const DISTANCE = 10;

interface Anchor {
  x: number;
  y: number;
  placement: 'above' | 'below' | 'center';
  rows: number;
  hasTitle: boolean;
  /** Size of the chart. */
  width: number;
  height: number;
}

/** Positions the tooltip next to the point, inside the chart. */
export function placeTooltip({ x, y, placement, rows, hasTitle, width, height }: Anchor) {
  const ownHeight = 2 * INSET + (hasTitle ? TITLE + GAP : 0) + ROW * rows;
  const top = { above: y - ownHeight - DISTANCE, below: y + DISTANCE, center: y - ownHeight / 2 }[placement];
  return {
    left: clamp(x - TOOLTIP_WIDTH / 2, EDGE, width - TOOLTIP_WIDTH - EDGE),
    top: clamp(top, EDGE, height - ownHeight - EDGE),
  };
}
