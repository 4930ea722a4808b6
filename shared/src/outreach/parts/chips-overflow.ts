interface ChipPosition {
  y: number;
  height: number;
}
export interface ChipsOverflow {
  /** Height of the first row. */
  collapsedHeight: number;
  /** Chips below the first row. */
  hiddenCount: number;
}
/** Tolerates fractions of a pixel. */
const ROW_Y_TOLERANCE = 0.5;

export function resolveAgentChipsOverflow(chips: readonly ChipPosition[]): ChipsOverflow {
  const first = chips.filter(({ y }) => y <= ROW_Y_TOLERANCE);
  return {
    collapsedHeight: Math.max(0, ...(first.length ? first : chips).map(({ height }) => height)),
    hiddenCount: chips.length - first.length,
  };
}
export const formatAgentChipsExpandLabel = (hiddenCount: number): string =>
  hiddenCount > 0 ? `展开 +${hiddenCount}` : '展开';
