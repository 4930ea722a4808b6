import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

/** The panel's width: a share of the window, or the width set by the user. */

const WIDTH_KEY = 'sable-wren:kb-edit-sidebar-width';
const MIN_WIDTH = 320;
const MAX_RATIO = 0.55;
const DEFAULT_RATIO = 0.32;

export function editPanelLimits(windowWidth: number): { min: number; max: number } {
  const available = Math.max(640, windowWidth);
  const min = Math.min(360, Math.max(MIN_WIDTH, available * 0.28));
  return { min, max: Math.max(min, available * MAX_RATIO) };
}
export function fitEditPanel(storedWidth: number | null, windowWidth: number): number {
  const { min, max } = editPanelLimits(windowWidth);
  return Math.min(max, Math.max(min, storedWidth ?? Math.floor(windowWidth * DEFAULT_RATIO)));
}

export function readStoredWidth(): number | null {
  const width = Number(readItemSync('localStorage', WIDTH_KEY));
  return Number.isFinite(width) && width > 0 ? width : null;
}
export const writeStoredWidth = (width: number): void =>
  writeItemSync('localStorage', WIDTH_KEY, String(Math.round(width)));
