import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

/** The panel's width: a share of the window, or the width set by the user. */

const WIDTH_KEY = 'sable-wren:kb-edit-sidebar-width';
const DEFAULT_SHARE = 0.32;
const MAX_SHARE = 0.55;
/** Narrower windows have the same limits. */
const MIN_WINDOW_WIDTH = 640;

/** The widths between which the user can drag the panel. */
export function editPanelLimits(windowWidth: number): { min: number; max: number } {
  const available = Math.max(MIN_WINDOW_WIDTH, windowWidth);
  return { min: Math.min(360, Math.max(320, available * 0.28)), max: available * MAX_SHARE };
}

/** The width set by the user, or the default, within the limits. */
export function fitEditPanel(storedWidth: number | null, windowWidth: number): number {
  const { min, max } = editPanelLimits(windowWidth);
  return Math.min(max, Math.max(min, storedWidth ?? Math.floor(windowWidth * DEFAULT_SHARE)));
}

export function readStoredWidth(): number | null {
  const width = Number(readItemSync('localStorage', WIDTH_KEY));
  return Number.isFinite(width) && width > 0 ? width : null;
}
export const writeStoredWidth = (width: number): void =>
  writeItemSync('localStorage', WIDTH_KEY, String(Math.round(width)));
