import { createContext, useContext, type ReactNode } from 'react';
import { useScreenFlag, type ScreenInfo } from '@/design/theme';

const POOL_COMPACT_MAX_WIDTH = 900;
export const isCompactWindow = ({ width, isMobile, isMobileWeb }: ScreenInfo): boolean =>
  isMobile || isMobileWeb || width < POOL_COMPACT_MAX_WIDTH;

const NarrowListContext = createContext(false);

/** Provides the width of the list that contains the cards; 0 while unknown. */
export const PoolCompactWidthProvider = ({ width, children }: { width: number; children: ReactNode }) => (
  <NarrowListContext value={width > 0 && width < POOL_COMPACT_MAX_WIDTH}>{children}</NarrowListContext>
);

/** Whether to use the compact card layout. */
export function usePoolCompact(): boolean {
  const isWindowNarrow = useScreenFlag(isCompactWindow);
  return useContext(NarrowListContext) || isWindowNarrow;
}
