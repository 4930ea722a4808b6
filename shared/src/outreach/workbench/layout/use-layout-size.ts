import { useRef, useState, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { useScreenFlag, type ScreenInfo } from '@/design/theme';

const NARROW_WINDOW = 960;
const NARROW_BOARD = 760;
const SHORT_WINDOW = 820;

export const isNarrowWindow = ({ width, isMobile, isMobileWeb }: ScreenInfo): boolean =>
  isMobile || isMobileWeb || width < NARROW_WINDOW;
export const isShortWindow = ({ height }: ScreenInfo): boolean => height > 0 && height < SHORT_WINDOW;

interface Size {
  width: number;
  height: number;
}
/** The element's size in whole pixels; 0 until the first layout. */
export function useSize(box: RefObject<HTMLElement | null>): Size {
  const [size, setSize] = useState<Size>({ width: 0, height: 0 });
  useOnLayout(box, ({ nativeEvent: { layout } }) => {
    const { width, height } = layout;
    // Ignores the zero size of an element that is hidden temporarily.
    if (width > 0)
      setSize((current) =>
        current.width === width && current.height === height ? current : { width, height },
      );
  });
  return size;
}

/** The board's layout. The assistants' chips above the toolbar are sticky only if there is room. */
export function useBoardLayout() {
  const box = useRef<HTMLDivElement>(null);
  const { width } = useSize(box);
  const isWindowNarrow = useScreenFlag(isNarrowWindow);
  const isShort = useScreenFlag(isShortWindow);
  const isNarrow = isWindowNarrow || (width > 0 && width < NARROW_BOARD);
  return { box, width, isNarrow, areChipsSticky: !isShort && !isNarrow };
}
