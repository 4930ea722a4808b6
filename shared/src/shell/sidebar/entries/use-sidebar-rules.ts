import { useEffect, useLayoutEffect, useRef } from 'react';
import { useChatContext } from '@/conversation/chat-context';
import { useAuthContext } from '@/core/auth';
import { useCrossPlatformEvent } from '@/platform/events';
import { useCurrentRoutePath } from '@/routing/navigation';
import { shouldAutoCollapseMainSidebar } from '../frame/sidebar-sizes';
import { useSidebarStore } from '../sidebar-store';
import { mainSidebarVisibility } from '../visibility';
import { docksSidebar, sectionOfRoute } from './section-of-route';

const { setVisibleTemporarily } = mainSidebarVisibility;
const collapse = () => setVisibleTemporarily(false);

/** The highlighted entry follows the address. */
function useSectionOfRoute(): void {
  const store = useSidebarStore();
  const path = useCurrentRoutePath();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const userId = useAuthContext((state) => state.authData?.userId);
  // Before the browser paints, so that no other entry lights up in between.
  useLayoutEffect(() => {
    const section = sectionOfRoute(path);
    if (section !== undefined) store.setState({ activeMainNav: section });
    if (docksSidebar(path)) setVisibleTemporarily(true);
  }, [store, path, isSignedIn, userId]);
}

/** The panel makes room when something opens at the right and the page would get too narrow. */
function useAutoCollapse(): void {
  const store = useSidebarStore();
  const previewOpen = useChatContext((state) => state.reportPreviewVisable);
  const check = (panelWidth?: unknown) => {
    const given = typeof panelWidth === 'number' ? panelWidth : undefined;
    if (shouldAutoCollapseMainSidebar(window.innerWidth, store.getState().width, given)) collapse();
  };
  useCrossPlatformEvent('chat:companyBasicDetailOpen', () => check());
  useCrossPlatformEvent('navigation:detailSidebarOpen', (panel) => check(panel?.rightPanelWidth));

  useEffect(() => {
    if (!previewOpen) return;
    let { innerWidth } = window;
    const checkAgain = () => {
      if (shouldAutoCollapseMainSidebar(window.innerWidth, store.getState().width)) collapse();
    };
    const onResize = () => {
      if (window.innerWidth === innerWidth) return;
      ({ innerWidth } = window);
      checkAgain();
    };
    checkAgain();
    window.addEventListener('resize', onResize);
    const stop = store.subscribe((state, before) => {
      if (state.width !== before.width) checkAgain();
    });
    return () => {
      window.removeEventListener('resize', onResize);
      stop();
    };
  }, [store, previewOpen]);
}

/** Signing out leaves the rail behind; whoever signs in next finds the sidebar as they had it. */
function useRailAfterSignOut(): void {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const hasGuest = useRef(!isSignedIn);
  useLayoutEffect(() => {
    if (!isSignedIn || !hasGuest.current) return;
    hasGuest.current = false;
    mainSidebarVisibility.endTemporaryChange();
  }, [isSignedIn]);
  useEffect(() => {
    window.addEventListener('UzoLogout', collapse);
    return () => window.removeEventListener('UzoLogout', collapse);
  }, []);
}

/** What changes the sidebar without the user pressing anything in it. */
export function useSidebarRules(): void {
  // First, so that an area which needs its navigation still docks it.
  useRailAfterSignOut();
  useSectionOfRoute();
  useAutoCollapse();
}
