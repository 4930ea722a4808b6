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

interface WorkbenchEvent {
  agentId?: number | null;
  tab?: string;
}
/** What an event changes; its emitter may be another version, so the tab can be unknown. */
function readEvent(event: WorkbenchEvent): Partial<WorkbenchScope> {
  const agentId = Number(event.agentId);
  return {
    ...('agentId' in event && { agentId: agentId > 0 ? agentId : null }),
    ...(isOutreachWorkbenchTab(event.tab) && { tab: event.tab }),
  };
}

/** The workbench's current assistant and tab, from the address and from the workbench's own events. */
export function useWorkbenchScope() {
  const [scope, setScope] = useState(readAddress);
  useEffect(() => {
    const followEvent = (event: WorkbenchEvent) =>
      setScope((current) => ({ ...current, ...readEvent(event) }));
    const unsubscribeRoute = subscribeRoute(() => setScope(readAddress()));
    const unsubscribeEvents = subscribeCrossPlatformEvents({
      'outreach:workbenchScopeChange': followEvent,
      'outreach:workbenchTabChange': followEvent,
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
