import { useSyncExternalStore } from 'react';

const subscribe = (listener: () => void) => {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
};

/** The host does not tell whether the window is maximised, but its size beside the screen's free area does. */
const fillsScreen = (): boolean =>
  window.outerWidth >= window.screen.availWidth && window.outerHeight >= window.screen.availHeight;

export const useFillsScreen = (): boolean => useSyncExternalStore(subscribe, fillsScreen);
