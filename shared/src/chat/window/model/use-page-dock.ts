import { useInsertionEffect } from 'react';

/** Publishes the height of the composer or selection bar as a CSS variable, for elements that float at the bottom of the page. */
export function usePageDock(height: number): void {
  // An insertion effect, because changing the variable after a measurement would recalculate the styles of
  // the whole page.
  useInsertionEffect(() => {
    if (!height) return;
    const { style } = document.documentElement;
    style.setProperty('--page-dock', `${height}px`);
    return () => void style.removeProperty('--page-dock');
  }, [height]);
}
