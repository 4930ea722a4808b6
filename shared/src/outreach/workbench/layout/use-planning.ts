import { useEffect } from 'react';
import type { OutreachAssistant } from '../../model/assistant';
import { useOutreachContext } from '../../store';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoardState } from '../board/board-context';
import { isPoolCardAdjusting } from '../model/pool-status';

const WORKBENCH_FAST_POLL_MS = 4000;
const WORKBENCH_IDLE_POLL_MS = 12_000;

/** Follows searches for companies that were started in another window or before a restart. */
function useFollowPoolFills(agentIds: readonly number[]): void {
  const followPoolFill = useOutreachContext((state) => state.followPoolFill);
  // As a text, because the list is a new one at each render.
  const joinedIds = agentIds.toSorted((a, b) => a - b).join();
  useEffect(() => {
    for (const id of joinedIds.split(',').filter(Boolean)) void followPoolFill(Number(id));
  }, [joinedIds, followPoolFill]);
}

/** Tells which assistants are planning or searching for companies, and how often to poll the board. */
export function usePlanning(agents: readonly OutreachAssistant[], isReadOnly: (agentId: number) => boolean) {
  const searchingIds = useOutreachContext((state) => state.poolFillAgentIds);
  const data = useBoardState((state) => state.data);
  const selectedId = useBoardState(({ query }) => query.agentId);
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const visibleIds = selectedId === null ? agents.map(({ id }) => id) : [selectedId];
  useFollowPoolFills(visibleIds.filter((id) => !isReadOnly(id)));

  const planningAgents = (data?.agents ?? []).filter(({ planning_active }) => planning_active);
  /** A search for companies counts as planning, too. */
  const planningIds = [...searchingIds, ...planningAgents.map(({ agent_id }) => agent_id)];
  const isPlanning = (id: number) => planningIds.includes(id);
  const isAnyPlanning = planningIds.length > 0;
  const hasPendingPlanning = (data?.members ?? []).some(
    (member) => member.pool_status === 'pending_outreach' || isPoolCardAdjusting(member),
  );
  const isWorking = isAnyPlanning || hasPendingPlanning || isBatchRunning;
  const pollIntervalMs = isWorking ? WORKBENCH_FAST_POLL_MS : WORKBENCH_IDLE_POLL_MS;
  return { isPlanning, isAnyPlanning, pollIntervalMs };
}
