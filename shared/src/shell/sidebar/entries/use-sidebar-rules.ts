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
  // A layout effect, so that no other entry is highlighted in between.
  useLayoutEffect(() => {
    const section = sectionOfRoute(path);
    if (section !== undefined) store.setState({ activeMainNav: section });
    if (docksSidebar(path)) setVisibleTemporarily(true);
  }, [store, path, isSignedIn, userId]);
}

/** Collapses the sidebar when something opens on the right and the page would get too narrow. */
function useAutoCollapse(): void {
  const store = useSidebarStore();
  const previewOpen = useChatContext((state) => state.reportPreviewVisable);
  const check = (panelWidth?: unknown) => {
    const width = typeof panelWidth === 'number' ? panelWidth : undefined;
    if (shouldAutoCollapseMainSidebar(window.innerWidth, store.getState().width, width)) collapse();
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
    const unsubscribe = store.subscribe((state, before) => {
      if (state.width !== before.width) checkAgain();
    });
    return () => {
      window.removeEventListener('resize', onResize);
      unsubscribe();
    };
  }, [store, previewOpen]);
}

/**
 * Collapses the sidebar at sign-out, and restores the user's choice at the next sign-in. In between, the sidebar is
 * remounted for a guest (`AccountScope`).
 */
function useRailAfterSignOut(): void {
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const startedAsGuest = useRef(!isSignedIn);
  useLayoutEffect(() => {
    if (!isSignedIn || !startedAsGuest.current) return;
    startedAsGuest.current = false;
    mainSidebarVisibility.endTemporaryChange();
  }, [isSignedIn]);
  useEffect(() => {
    window.addEventListener('UzoLogout', collapse);
    return () => window.removeEventListener('UzoLogout', collapse);
  }, []);
}

/** Changes the sidebar automatically, without a press by the user. */
export function useSidebarRules(): void {
  // Must run first, so that an area that needs its navigation can dock the sidebar again.
  useRailAfterSignOut();
  useSectionOfRoute();
  useAutoCollapse();
}
