/** Of the panel beside an audience's companies, in px. A narrow window draws it narrower than it was set to. */
export function sidePanelWidths(windowWidth: number): { min: number; max: number } {
  const min = Math.min(320, Math.max(260, 0.35 * windowWidth));
  return { min, max: Math.max(min, 0.55 * windowWidth) };
}
export function fitSidePanel(chosen: number | null, windowWidth: number): number {
  const { min, max } = sidePanelWidths(windowWidth);
  const wanted = chosen ?? Math.max(420, Math.round(0.4 * windowWidth));
  return Math.max(min, Math.min(max, wanted));
}
