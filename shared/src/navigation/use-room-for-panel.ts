import { useEffect } from 'react';
import { emitCrossPlatformEvent } from '@/platform/events';

/** While a panel is open beside the page, collapses the sidebar if the window gets too narrow for both. */
export function useRoomForPanel(isOpen: boolean): void {
  useEffect(() => {
    if (!isOpen) return;
    let { innerWidth: before } = window;
    const onResize = () => {
      const { innerWidth: now } = window;
      if (now < before) emitCrossPlatformEvent('navigation:detailSidebarOpen', {});
      before = now;
    };
    window.addEventListener('resize', onResize);
    return () => window.removeEventListener('resize', onResize);
  }, [isOpen]);
}
