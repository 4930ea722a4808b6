/** The allowed widths of the side panel in px. */
export function sidePanelWidths(windowWidth: number): { min: number; max: number } {
  const min = Math.min(320, Math.max(260, 0.35 * windowWidth));
  return { min, max: Math.max(min, 0.55 * windowWidth) };
}
/** The actual width: the user's choice, or the default, within the limits of the current window. */
export function fitSidePanel(chosen: number | null, windowWidth: number): number {
  const { min, max } = sidePanelWidths(windowWidth);
  const width = chosen ?? Math.max(420, Math.round(0.4 * windowWidth));
  return Math.max(min, Math.min(max, width));
}
