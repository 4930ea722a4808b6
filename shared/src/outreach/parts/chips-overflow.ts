/** Where a chip stands among the others. */
interface ChipPlace {
  y: number;
  height: number;
}
export interface ChipsOverflow {
  /** Of the first row. */
  collapsedHeight: number;
  /** Those below it. */
  hiddenCount: number;
}
/** Browsers place things on parts of a pixel. */
const ROW_Y_TOLERANCE = 0.5;

export function resolveAgentChipsOverflow(chips: readonly ChipPlace[]): ChipsOverflow {
  const first = chips.filter(({ y }) => y <= ROW_Y_TOLERANCE);
  return {
    collapsedHeight: Math.max(0, ...(first.length ? first : chips).map(({ height }) => height)),
    hiddenCount: chips.length - first.length,
  };
}
export const formatAgentChipsExpandLabel = (hiddenCount: number): string =>
  hiddenCount > 0 ? `展开 +${hiddenCount}` : '展开';
