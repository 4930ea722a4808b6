import { useInsertionEffect } from 'react';

/** Tells what floats above the page's lower edge how high the text box stands there. */
export function usePageDock(height: number): void {
  // Before anything is measured: a change here lays out the styles of the whole page anew.
  useInsertionEffect(() => {
    if (!height) return;
    const { style } = document.documentElement;
    style.setProperty('--page-dock', `${height}px`);
    return () => void style.removeProperty('--page-dock');
  }, [height]);
}
