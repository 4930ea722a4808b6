import { useCallback, useEffect, useState } from 'react';
import { emitCrossPlatformEvent, subscribeCrossPlatformEvents } from '@/platform/events';
import { navigation, subscribeRoute } from '@/routing/navigation';
import {
  buildOutreachWorkbenchUrl,
  isOnOutreachWorkbenchRoot,
  isOutreachWorkbenchTab,
  readOutreachAgentIdFromUrl,
  readOutreachWorkbenchTabFromUrl,
  type OutreachWorkbenchTab,
} from '../workbench-url';

interface WorkbenchScope {
  isOnRoot: boolean;
  /** Null: all assistants. */
  agentId: number | null;
  tab: OutreachWorkbenchTab;
}
const readAddress = (): WorkbenchScope => ({
  isOnRoot: isOnOutreachWorkbenchRoot(),
  agentId: readOutreachAgentIdFromUrl(),
  tab: readOutreachWorkbenchTabFromUrl(),
});

/**
 * Which entries of the sidebar are the current ones. An assistant's own page shows it too, but no view of the
 * workbench.
 */
export const resolveOutreachNavSelection = ({ isOnRoot, agentId, tab }: WorkbenchScope) => ({
  isAllAgentsSelected: isOnRoot && agentId === null,
  isAgentSelected: (id: number): boolean => id === agentId,
  isTabSelected: (key: OutreachWorkbenchTab): boolean => isOnRoot && key === tab,
});

/** What the workbench shows: the address says it, and the workbench when it changes by itself. */
export function useWorkbenchScope() {
  const [scope, setScope] = useState(readAddress);
  useEffect(() => {
    const change = (fields: Partial<WorkbenchScope>) => setScope((now) => ({ ...now, ...fields }));
    const ofTab = (tab: unknown) => (isOutreachWorkbenchTab(tab) ? { tab } : {});
    const stopAddress = subscribeRoute(() => setScope(readAddress()));
    const stopEvents = subscribeCrossPlatformEvents({
      'outreach:workbenchScopeChange': (payload) => {
        const id = Number(payload.agentId);
        change({ ...('agentId' in payload ? { agentId: id > 0 ? id : null } : {}), ...ofTab(payload.tab) });
      },
      'outreach:workbenchTabChange': (payload) => change(ofTab(payload.tab)),
    });
    return () => {
      stopAddress();
      stopEvents();
    };
  }, []);
  const show = useCallback((agentId: number | null, tab: OutreachWorkbenchTab) => {
    navigation.navigate(buildOutreachWorkbenchUrl({ tab, agentId }));
    emitCrossPlatformEvent('outreach:workbenchScopeChange', { agentId, tab });
  }, []);
  return { scope, show };
}
