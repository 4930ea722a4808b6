import { useCallback, useEffect, useRef, useState } from 'react';
import { useBackHandler } from '@/design/overlay';
import { emitCrossPlatformEvent, useCrossPlatformEvent } from '@/platform/events';
import { useLatest } from '@/platform/use-latest';
import { navigation, subscribeRoute } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { countOverlayEntries } from '@/routing/web-path';
import {
  buildOutreachWorkbenchUrl,
  isOutreachWorkbenchTab,
  type OutreachWorkbenchTab,
  type WorkbenchAddress,
} from '../../workbench-url';
import { urlOf, readUrlState, type UrlState } from './url-state';

interface WorkbenchLocation extends UrlState {
  /** Changes with every link that filters the board, which recreates the board. */
  boardKey: number;
}

/** Tells whether the URL state has changed. The company's name is missing in `urlOf`. */
const keyOf = (urlState: UrlState): string => urlOf(urlState) + (urlState.filter?.companyNameKeyword ?? '');

/** Follows the URL, and opens an assistant's settings if a link asks for them. */
function useUrlLocation(onOpenConfig: (agentId: number) => void) {
  const [location, setLocation] = useState<WorkbenchLocation>(() => ({
    ...readUrlState(navigation.getCurrentRoute()),
    boardKey: 0,
  }));
  const openConfig = useLatest(onOpenConfig);
  const lastKey = useRef(keyOf(location));
  useEffect(() => {
    const syncWithUrl = () => {
      const route = navigation.getCurrentRoute();
      const isDetail = route === ROUTES.OUTREACH_DETAIL;
      if (route !== ROUTES.OUTREACH && !isDetail) return;
      const urlState = readUrlState(route);
      const hasChanged = keyOf(urlState) !== lastKey.current;
      lastKey.current = keyOf(urlState);
      // A link with a filter applies even if the URL is unchanged, since the user may have changed the filter.
      if (hasChanged || (isDetail && urlState.filter !== null))
        setLocation(({ boardKey }) => ({
          ...urlState,
          boardKey: boardKey + (urlState.filter === null ? 0 : 1),
        }));
      if (urlState.configOf !== null) openConfig.current(urlState.configOf);
      if (isDetail) navigation.navigate(urlOf(urlState), { replace: true });
    };
    syncWithUrl();
    return subscribeRoute(syncWithUrl);
  }, [openConfig]);

  const replaceUrl = useCallback((address: WorkbenchAddress) => {
    const keyBefore = lastKey.current;
    // Calls `syncWithUrl` before it returns.
    navigation.navigate(buildOutreachWorkbenchUrl(address), { replace: true });
    // Opening the same records again resets the filters that the user has changed since.
    if (lastKey.current === keyBefore && address.companyBasicId)
      setLocation((current) => ({ ...current, records: { ...current.records } }));
  }, []);
  return { location, replaceUrl };
}

/**
 * The tab and assistant shown, derived from the URL, so that clicks, links, the sidebar and back navigation all work the
 * same.
 */
export function useWorkbenchLocation(onOpenConfig: (agentId: number) => void) {
  const { location, replaceUrl } = useUrlLocation(onOpenConfig);
  const { tab, agentId } = location;
  useEffect(() => emitCrossPlatformEvent('outreach:workbenchTabChange', { tab }), [tab]);

  // After a reload, only the browser's history tells that this page was opened from the board.
  const [isFromBoard, setFromBoard] = useState(() => countOverlayEntries() > 0);
  const navigateTo = useCallback(
    (address: WorkbenchAddress) => {
      if (tab === 'workbench') setFromBoard(true);
      replaceUrl(address);
    },
    [replaceUrl, tab],
  );
  const changeScope = useCallback(
    (next: { tab?: OutreachWorkbenchTab; agentId?: number | null }) => {
      const scope = { tab, agentId, ...next };
      navigateTo(scope);
      emitCrossPlatformEvent('outreach:workbenchScopeChange', scope);
    },
    [navigateTo, tab, agentId],
  );
  useBackHandler(isFromBoard && tab !== 'workbench', () => changeScope({ tab: 'workbench' }));
  // Sent by the sidebar, and by `changeScope` after it has changed the URL.
  useCrossPlatformEvent('outreach:workbenchScopeChange', (request) => {
    const id = 'agentId' in request ? Number(request.agentId) : agentId;
    const next = {
      agentId: id && id > 0 ? id : null,
      tab: isOutreachWorkbenchTab(request.tab) ? request.tab : tab,
    };
    if (next.agentId !== agentId || next.tab !== tab) navigateTo(next);
  });
  return { location, navigateTo, changeScope };
}
