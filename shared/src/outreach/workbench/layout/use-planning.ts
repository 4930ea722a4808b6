import { useCallback, useEffect, useMemo } from 'react';
import type { OutreachAssistant } from '../../model/assistant';
import { useOutreachContext } from '../../store';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoardState } from '../board/board-context';
import { isPoolCardAdjusting } from '../model/pool-status';
import { resolveWorkbenchPollIntervalMs } from '../model/poll-interval';

/** Which assistants are at work on their pools, and how soon the board should look again. */
export function usePlanning(agents: readonly OutreachAssistant[], isReadOnly: (agentId: number) => boolean) {
  const filling = useOutreachContext((state) => state.poolFillAgentIds);
  const follow = useOutreachContext((state) => state.syncPoolFillGenerateStatus);
  const data = useBoardState((state) => state.data);
  const scope = useBoardState(({ query }) => query.agentId);
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const known = data?.agents;
  const isPlanning = useCallback(
    (id: number) =>
      id > 0 &&
      (filling.includes(id) || known?.find(({ agent_id }) => agent_id === id)?.planning_active === true),
    [filling, known],
  );

  // A search for companies may have begun before this window was opened.
  const watched = (scope === null ? agents.map(({ id }) => id) : [scope])
    .filter((id) => id > 0 && !isReadOnly(id))
    .toSorted((a, b) => a - b)
    .join();
  useEffect(() => {
    for (const id of new Set(watched.split(','))) if (id) void follow(Number(id));
  }, [watched, follow]);

  const hasPendingPlanning = useMemo(
    () =>
      (data?.members ?? []).some(
        (member) => member.pool_status === 'pending_outreach' || isPoolCardAdjusting(member),
      ),
    [data],
  );
  const hasPoolFillRunning =
    agents.some(({ id }) => !isReadOnly(id) && isPlanning(id)) ||
    (known ?? []).some(({ planning_active }) => planning_active);
  const everyMs = resolveWorkbenchPollIntervalMs({
    hasPendingPlanning,
    hasPoolFillRunning,
    hasBatchRunning: isBatchRunning,
  });
  return { isPlanning, hasPoolFillRunning, everyMs };
}
