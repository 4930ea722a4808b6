import { createContext, useContext, type ReactNode } from 'react';
import { useScreenFlag, type ScreenInfo } from '@/design/theme';

const POOL_COMPACT_MAX_WIDTH = 900;
export const isNarrowWindow = ({ width, isMobile, isMobileWeb }: ScreenInfo): boolean =>
  isMobile || isMobileWeb || width < POOL_COMPACT_MAX_WIDTH;

const ListIsNarrow = createContext(false);

/** Says how wide the list is in which the cards stand; 0 while that is not known. */
export const PoolCompactWidthProvider = ({ width, children }: { width: number; children: ReactNode }) => (
  <ListIsNarrow value={width > 0 && width < POOL_COMPACT_MAX_WIDTH}>{children}</ListIsNarrow>
);

/** Whether cards are drawn for a narrow place. */
export function usePoolCompact(): boolean {
  const isWindowNarrow = useScreenFlag(isNarrowWindow);
  return useContext(ListIsNarrow) || isWindowNarrow;
}
