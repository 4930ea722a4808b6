import { useEffect } from 'react';
import { emitCrossPlatformEvent } from '@/platform/events';

/** Collapses the sidebar when the window gets narrower while a panel is open beside the page. */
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
