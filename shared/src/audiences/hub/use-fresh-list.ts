import { useCallback, useState } from 'react';
import { useAgentContext } from '@/agents/store';
import { useRepeatedly } from '@/core/reading/use-repeatedly';

const HUB_RUNNING_POLL_MS = 5000;

/**
 * Reads the list again and again while an audience runs. Gives what to call after a start: the service may not know of the
 * run yet when the list is read for the first time after it.
 */
export function useFreshList(): () => void {
  const refresh = useAgentContext((state) => state.refreshAgents);
  const isRunning = useAgentContext((state) =>
    state.agents.some(({ audience_card }) => audience_card?.is_running === true),
  );
  const [isExpecting, setExpecting] = useState(false);
  const look = useCallback(() => {
    setExpecting(false);
    return refresh({ isQuiet: true });
  }, [refresh]);
  useRepeatedly(look, isRunning || isExpecting ? HUB_RUNNING_POLL_MS : null);
  return useCallback(() => setExpecting(true), []);
}
