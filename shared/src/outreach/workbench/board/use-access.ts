import { useCallback, useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother } from '@/core/ownership';
import { useNavigationContext } from '@/navigation/navigation-context';
import { canOperateAgent } from '@/prospects/rules/scope';
import type { OutreachAssistant } from '../../model/assistant';

/** Returns whether the user may only view an assistant. Unknown assistants count as the user's own. */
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

/**
 * Returns whether an assistant belongs to the user. Administrators may operate others' assistants, but only the owner
 * can configure one.
 */
export function useIsOwn(agents: readonly OutreachAssistant[]): (agentId: number) => boolean {
  const userId = useAuthContext((state) => state.authData?.userId ?? null);
  return useCallback(
    (agentId) =>
      !belongsToAnother(
        agents.find(({ id }) => id === agentId),
        userId,
      ),
    [agents, userId],
  );
}
