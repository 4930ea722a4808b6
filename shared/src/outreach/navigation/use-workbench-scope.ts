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

/** The selected entries of the sidebar. On an assistant's own page only the assistant is selected, no tab. */
export const resolveOutreachNavSelection = ({ isOnRoot, agentId, tab }: WorkbenchScope) => ({
  isAllAgentsSelected: isOnRoot && agentId === null,
  isAgentSelected: (id: number): boolean => id === agentId,
  isTabSelected: (key: OutreachWorkbenchTab): boolean => isOnRoot && key === tab,
});

/** The workbench's current assistant and tab, from the address and from the workbench's own events. */
export function useWorkbenchScope() {
  const [scope, setScope] = useState(readAddress);
  useEffect(() => {
    const change = (fields: Partial<WorkbenchScope>) => setScope((current) => ({ ...current, ...fields }));
    const toTabChange = (tab: unknown) => (isOutreachWorkbenchTab(tab) ? { tab } : {});
    const unsubscribeRoute = subscribeRoute(() => setScope(readAddress()));
    const unsubscribeEvents = subscribeCrossPlatformEvents({
      'outreach:workbenchScopeChange': (payload) => {
        const id = Number(payload.agentId);
        change({
          ...('agentId' in payload ? { agentId: id > 0 ? id : null } : {}),
          ...toTabChange(payload.tab),
        });
      },
      'outreach:workbenchTabChange': (payload) => change(toTabChange(payload.tab)),
    });
    return () => {
      unsubscribeRoute();
      unsubscribeEvents();
    };
  }, []);
  const openWorkbench = useCallback((agentId: number | null, tab: OutreachWorkbenchTab) => {
    navigation.navigate(buildOutreachWorkbenchUrl({ tab, agentId }));
    emitCrossPlatformEvent('outreach:workbenchScopeChange', { agentId, tab });
  }, []);
  return { scope, openWorkbench };
}
