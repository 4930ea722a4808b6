import { useCallback, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { useNavigationContext } from '@/navigation/navigation-context';
import { canOperateAgent } from '@/prospects/rules/scope';
import type { OutreachAssistant } from '../../model/assistant';

/** Whether an assistant is a colleague's. One that is not in the list counts as the user's own. */
export function useIsReadOnly(agents: readonly OutreachAssistant[]): (agentId: number) => boolean {
  const userId = useAuthContext((state) => state.authData?.userId ?? null);
  const userInfo = useNavigationContext((state) => state.userInfo);
  const readOnly = useMemo(
    () =>
      new Set(agents.filter((agent) => !canOperateAgent(agent, { userId, userInfo })).map(({ id }) => id)),
    [agents, userId, userInfo],
  );
  return useCallback((agentId) => readOnly.has(agentId), [readOnly]);
}
