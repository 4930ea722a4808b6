import { useCallback } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother } from '@/core/ownership';

/** Whether the user owns an audience. Administrators also see a selected member's audiences, but cannot change them. */
export function useIsOwn(): (agent: AcquisitionAgent) => boolean {
  const userId = useAuthContext((state) => state.authData?.userId);
  return useCallback((agent) => !belongsToAnother(agent, userId), [userId]);
}
