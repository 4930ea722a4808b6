import { useSyncExternalStore } from 'react';

const subscribe = (listener: () => void) => {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
};

/**
 * The host does not report whether the window is maximised, so its size is compared with the screen's available
 * area.
 */
const fillsScreen = (): boolean =>
  window.outerWidth >= window.screen.availWidth && window.outerHeight >= window.screen.availHeight;

export const useIsMaximized = (): boolean => useSyncExternalStore(subscribe, fillsScreen);
