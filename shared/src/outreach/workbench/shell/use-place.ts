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
import { addressOf, readOpening, type Opening } from './opening';

export interface Place extends Opening {
  /** Changes with every link that filters the board: it then begins anew. */
  boardKey: number;
}

const keyOf = (opening: Opening): string => addressOf(opening) + (opening.filter?.companyNameKeyword ?? '');

/**
 * Which tab and which assistant the workbench shows. The address says it, whoever has written it: a press here, the
 * sidebar, a message, the way back.
 */
export function useWorkbenchPlace(onOpenConfig: (agentId: number) => void) {
  const [place, setPlace] = useState<Place>(() => ({
    ...readOpening(navigation.getCurrentRoute()),
    boardKey: 0,
  }));
  const open = useLatest(onOpenConfig);
  const known = useRef(keyOf(place));
  useEffect(() => {
    const follow = () => {
      const route = navigation.getCurrentRoute();
      const isDetail = route === ROUTES.OUTREACH_DETAIL;
      if (route !== ROUTES.OUTREACH && !isDetail) return;
      const opening = readOpening(route);
      const isOther = keyOf(opening) !== known.current;
      known.current = keyOf(opening);
      // A link to an assistant's page is meant each time, though it shows the same.
      if (isOther || (isDetail && opening.filter))
        setPlace(({ boardKey }) => ({ ...opening, boardKey: boardKey + (opening.filter ? 1 : 0) }));
      if (opening.configOf !== null) open.current(opening.configOf);
      if (isDetail) navigation.navigate(addressOf(opening), { replace: true });
    };
    follow();
    return subscribeRoute(follow);
  }, [open]);

  const { tab, agentId } = place;
  useEffect(() => emitCrossPlatformEvent('outreach:workbenchTabChange', { tab }), [tab]);

  // Loaded anew, the page knows only by its steps that the board lies behind.
  const [isFromBoard, setFromBoard] = useState(() => countOverlayEntries() > 0);
  const go = useCallback(
    (address: WorkbenchAddress) => {
      if (tab === 'workbench') setFromBoard(true);
      const before = known.current;
      navigation.navigate(buildOutreachWorkbenchUrl(address), { replace: true });
      // The same mail or company again: the user has narrowed the list since, and wants to see it.
      if (known.current === before && address.companyBasicId)
        setPlace((now) => ({ ...now, records: { ...now.records } }));
    },
    [tab],
  );
  const show = useCallback(
    (next: { tab?: OutreachWorkbenchTab; agentId?: number | null }) => {
      const shown = { tab, agentId, ...next };
      go(shown);
      emitCrossPlatformEvent('outreach:workbenchScopeChange', shown);
    },
    [go, tab, agentId],
  );
  useBackHandler(isFromBoard && tab !== 'workbench', () => show({ tab: 'workbench' }));
  useCrossPlatformEvent('outreach:workbenchScopeChange', (asked) => {
    const id = 'agentId' in asked ? Number(asked.agentId) : agentId;
    const next = {
      agentId: id && id > 0 ? id : null,
      tab: isOutreachWorkbenchTab(asked.tab) ? asked.tab : tab,
    };
    // What was sent from here, and what the address already says, changes nothing.
    if (next.agentId !== agentId || next.tab !== tab) go(next);
  });
  return { place, go, show };
}
