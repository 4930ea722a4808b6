import { useScreenFlag } from '@/design/theme';

export const PICKER_MODAL_WIDTH = 900;
const PICKER_TALL_SHEET_WINDOW_HEIGHT = 800;
const DEFAULT_PICKER_MODAL_SIZE = { height: '80%', maxHeight: '85%' };
const TALL_PICKER_MODAL_SIZE = { height: '92%', maxHeight: '94%' };

/** Height of a dialog with a company list: larger in low windows, where every row counts. */
export function usePickerModalSize(): { height: string; maxHeight: string } {
  const isTall = useScreenFlag(
    ({ isMobile, isMobileWeb, height }) =>
      !isMobile && !isMobileWeb && height > 0 && height < PICKER_TALL_SHEET_WINDOW_HEIGHT,
  );
  return isTall ? TALL_PICKER_MODAL_SIZE : DEFAULT_PICKER_MODAL_SIZE;
}
