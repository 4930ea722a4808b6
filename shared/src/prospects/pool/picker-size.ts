import { useScreenFlag } from '@/design/theme';

export const PICKER_MODAL_WIDTH = 900;

/** How high a dialog with a list of companies is: a low window has no height to give away. */
export function usePickerModalSize(): { height: string; maxHeight: string } {
  const isTall = useScreenFlag(
    ({ isMobile, isMobileWeb, height }) => !isMobile && !isMobileWeb && height > 0 && height < 800,
  );
  return isTall ? { height: '92%', maxHeight: '94%' } : { height: '80%', maxHeight: '85%' };
}
