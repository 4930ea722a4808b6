import { useCallback, useState } from 'react';
import { useAgentContext } from '@/agents/store';
import { useRepeatedly } from '@/core/reading/use-repeatedly';

const HUB_RUNNING_POLL_MS = 5000;

/**
 * Polls the list while a run is active. Call the returned function after a start, since the first response may not include
 * the new run yet.
 */
export function useRunPolling(): () => void {
  const refresh = useAgentContext((state) => state.refreshAgents);
  const isRunning = useAgentContext((state) =>
    state.agents.some(({ audience_card }) => audience_card?.is_running === true),
  );
  const [isRunExpected, setRunExpected] = useState(false);
  const poll = useCallback(() => {
    setRunExpected(false);
    return refresh({ isQuiet: true });
  }, [refresh]);
  useRepeatedly(poll, isRunning || isRunExpected ? HUB_RUNNING_POLL_MS : null);
  return useCallback(() => setRunExpected(true), []);
}
