/** How wide the panel may be drawn beside the list, for a page of this width; px. */
export function detailPanelLimits(page: number): { min: number; max: number } {
  const min = page ? Math.min(320, Math.max(260, Math.floor(page * 0.25))) : 260;
  return { min, max: Math.max(min, Math.floor(page * 0.85)) };
}

/** Half of the page, until the user has drawn it wider or narrower. */
export function fitDetailPanel(width: number | null, page: number): number {
  const { min, max } = detailPanelLimits(page);
  const wanted = Math.round(width ?? Math.max(320, Math.floor(page * 0.5)));
  return Math.max(min, Math.min(max, wanted));
}
