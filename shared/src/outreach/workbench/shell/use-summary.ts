import { useCallback, useEffect, useState } from 'react';
import { readWithRetries } from '@/core/http/lost-response';
import { useCrossPlatformEvent } from '@/platform/events';
import { useOnReturn } from '@/platform/use-on-return';
import { getOutreachEmailUnreadCount } from '../../calls/results';
import { getOutreachWorkbench } from '../../calls/workbench';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachWorkbenchAgent } from '../../model/workbench';
import { useOutreachStore } from '../../store';

/** What the tabs count: companies that wait, and unread replies. The board tells the first as long as it shows. */
export function useSummary(hasBoard: boolean) {
  const [agents, setAgents] = useState<readonly OutreachWorkbenchAgent[]>([]);
  /** Null until somebody has told it. */
  const [unread, setUnread] = useState<number | null>(null);
  useEffect(() => {
    void readWithRetries(getOutreachEmailUnreadCount).then(({ error, data }) => {
      // The board or the list of mails may have told a newer number meanwhile.
      if (error === undefined) setUnread((now) => now ?? data.unread_count);
    });
  }, []);

  // The list of assistants beside it marks those that wait by the same count.
  const store = useOutreachStore();
  useEffect(() => {
    const waits = new Map(agents.map((row) => [row.agent_id, row.pending_approval > 0]));
    const isOld = ({ id, has_pending_approval }: OutreachAssistant) =>
      waits.has(id) && waits.get(id) !== has_pending_approval;
    const { agents: listed } = store.getState();
    if (!listed.some(isOld)) return;
    store.setState({
      agents: listed.map((agent) =>
        isOld(agent) ? { ...agent, has_pending_approval: waits.get(agent.id) } : agent,
      ),
    });
  }, [store, agents]);

  const [asked, setAsked] = useState(0);
  const ask = useCallback(() => setAsked((times) => times + 1), []);
  useCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, ask);
  // Customers answer overnight, whichever tab was left open.
  useOnReturn(ask);
  useEffect(() => {
    if (hasBoard) return;
    let isCurrent = true;
    void getOutreachWorkbench({ pageSize: 1, perAgentLimit: 1 }).then(({ error, data }) => {
      if (!isCurrent || error !== undefined) return;
      setAgents(data.agents);
      if (data.unread_reply_count !== undefined) setUnread(data.unread_reply_count);
    });
    return () => {
      isCurrent = false;
    };
  }, [hasBoard, asked]);
  return { agents, setAgents, unread: unread ?? 0, setUnread };
}
