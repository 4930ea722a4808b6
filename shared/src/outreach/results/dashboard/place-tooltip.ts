import { clamp } from './scale';

export const TOOLTIP_WIDTH = 148;
// As in `charts.module.css`.
const PADDING = 8;
const TITLE_HEIGHT = 17;
const ROW_HEIGHT = 18;
const TITLE_GAP = 4;
const MIN_EDGE_DISTANCE = 4;
const POINT_DISTANCE = 10;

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

/** Positions the tooltip above, below or over the point, inside the chart. */
export function placeTooltip({ x, y, placement, rows, hasTitle, width, height }: Anchor) {
  const ownHeight = 2 * PADDING + (hasTitle ? TITLE_HEIGHT + TITLE_GAP : 0) + ROW_HEIGHT * rows;
  const top = { above: y - ownHeight - POINT_DISTANCE, below: y + POINT_DISTANCE, center: y - ownHeight / 2 }[
    placement
  ];
  return {
    left: clamp(x - TOOLTIP_WIDTH / 2, MIN_EDGE_DISTANCE, width - TOOLTIP_WIDTH - MIN_EDGE_DISTANCE),
    top: clamp(top, MIN_EDGE_DISTANCE, height - ownHeight - MIN_EDGE_DISTANCE),
  };
}
