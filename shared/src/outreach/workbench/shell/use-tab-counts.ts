import { useCallback, useEffect, useRef, useState } from 'react';
import { readWithRetries } from '@/core/http/lost-response';
import { useCrossPlatformEvent } from '@/platform/events';
import { useOnReturn } from '@/platform/use-on-return';
import { getOutreachEmailUnreadCount } from '../../calls/results';
import { getOutreachWorkbench } from '../../calls/workbench';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import { useOutreachStore } from '../../store';

/** Updates the sidebar, which marks the assistants with companies awaiting approval. */
function useSidebarMarks(agents: readonly OutreachWorkbenchAgent[]): void {
  const store = useOutreachStore();
  useEffect(() => {
    const hasPending = new Map(agents.map((row) => [row.agent_id, row.pending_approval > 0]));
    const isOutdated = ({ id, has_pending_approval }: OutreachAssistant) =>
      hasPending.has(id) && hasPending.get(id) !== has_pending_approval;
    const { agents: listed } = store.getState();
    if (!listed.some(isOutdated)) return;
    store.setState({
      agents: listed.map((agent) =>
        isOutdated(agent) ? { ...agent, has_pending_approval: hasPending.get(agent.id) } : agent,
      ),
    });
  }, [store, agents]);
}

/**
 * Counts for the tabs: each assistant's companies awaiting approval (`agents`), and unread replies. While the board is visible, it
 * reports both with `setAgents` and `reportUnread`; otherwise they are read here.
 */
export function useTabCounts(isBoardVisible: boolean) {
  const [agents, setAgents] = useState<readonly OutreachWorkbenchAgent[]>([]);
  useSidebarMarks(agents);

  /** Null until loaded. */
  const [unread, setUnread] = useState<number | null>(null);
  /** How often the board or the mail list has reported its count, which is newer than any pending response. */
  const reports = useRef(0);
  const reportUnread = useCallback((count: number) => {
    reports.current += 1;
    setUnread(count);
  }, []);
  // Responses about the workbench may lack this count.
  useEffect(() => {
    void readWithRetries(getOutreachEmailUnreadCount).then(({ error, data }) => {
      // The board or the mail list may have reported a newer number meanwhile.
      if (error === undefined) setUnread((current) => current ?? data.unread_count);
    });
  }, []);

  const [reloadCount, setReloadCount] = useState(0);
  const reload = useCallback(() => setReloadCount((times) => times + 1), []);
  useCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, reload);
  // Customers may reply overnight, whichever tab is open.
  useOnReturn(reload);
  useEffect(() => {
    if (isBoardVisible) return;
    let isCurrent = true;
    const reportsBefore = reports.current;
    void getOutreachWorkbench({ pageSize: 1, perAgentLimit: 1 }).then(({ error, data }) => {
      if (!isCurrent || error !== undefined) return;
      setAgents(data.agents);
      if (data.unread_reply_count !== undefined && reports.current === reportsBefore)
        setUnread(data.unread_reply_count);
    });
    return () => {
      isCurrent = false;
    };
  }, [isBoardVisible, reloadCount]);
  return { agents, setAgents, unread: unread ?? 0, reportUnread };
}
