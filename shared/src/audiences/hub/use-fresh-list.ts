import { useCallback, useEffect, useState } from 'react';
import { useAgentContext } from '@/agents/store';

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
  useEffect(() => {
    if (!isRunning && !isExpecting) return;
    const timer = setInterval(() => {
      setExpecting(false);
      void refresh({ isQuiet: true });
    }, HUB_RUNNING_POLL_MS);
    return () => clearInterval(timer);
  }, [isRunning, isExpecting, refresh]);
  return useCallback(() => setExpecting(true), []);
}
