import { useCallback, useEffect, useMemo } from 'react';
import type { OutreachAssistant } from '../../model/assistant';
import { useOutreachContext } from '../../store';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoardState } from '../board/board-context';
import { isPoolCardAdjusting } from '../model/pool-status';

const WORKBENCH_FAST_POLL_MS = 4000;
const WORKBENCH_IDLE_POLL_MS = 12_000;

/** Tells which assistants are planning or searching for companies, and how often to poll the board. */
export function usePlanning(agents: readonly OutreachAssistant[], isReadOnly: (agentId: number) => boolean) {
  const filling = useOutreachContext((state) => state.poolFillAgentIds);
  const followPoolFill = useOutreachContext((state) => state.followPoolFill);
  const data = useBoardState((state) => state.data);
  const scope = useBoardState(({ query }) => query.agentId);
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const loadedAgents = data?.agents;
  const isPlanning = useCallback(
    (id: number) =>
      id > 0 &&
      (filling.includes(id) ||
        loadedAgents?.find(({ agent_id }) => agent_id === id)?.planning_active === true),
    [filling, loadedAgents],
  );

  // A search may have been started before this window was opened.
  const followedIds = (scope === null ? agents.map(({ id }) => id) : [scope])
    .filter((id) => id > 0 && !isReadOnly(id))
    .toSorted((a, b) => a - b)
    .join();
  useEffect(() => {
    for (const id of new Set(followedIds.split(','))) if (id) void followPoolFill(Number(id));
  }, [followedIds, followPoolFill]);

  const hasPendingPlanning = useMemo(
    () =>
      (data?.members ?? []).some(
        (member) => member.pool_status === 'pending_outreach' || isPoolCardAdjusting(member),
      ),
    [data],
  );
  const hasPoolFillRunning =
    agents.some(({ id }) => !isReadOnly(id) && isPlanning(id)) ||
    (loadedAgents ?? []).some(({ planning_active }) => planning_active);
  const isWorking = hasPendingPlanning || hasPoolFillRunning || isBatchRunning;
  const pollIntervalMs = isWorking ? WORKBENCH_FAST_POLL_MS : WORKBENCH_IDLE_POLL_MS;
  return { isPlanning, hasPoolFillRunning, pollIntervalMs };
}
