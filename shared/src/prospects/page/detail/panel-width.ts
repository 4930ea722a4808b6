/** The smallest and largest width of the panel in px. */
export function detailPanelLimits(page: number): { min: number; max: number } {
  const min = page ? Math.min(320, Math.max(260, Math.floor(page * 0.25))) : 260;
  return { min, max: Math.max(min, Math.floor(page * 0.85)) };
}

/** Half of the page, until the user resizes the panel. */
export function fitDetailPanel(width: number | null, page: number): number {
  const { min, max } = detailPanelLimits(page);
  const preferred = Math.round(width ?? Math.max(320, Math.floor(page * 0.5)));
  return Math.max(min, Math.min(max, preferred));
}
