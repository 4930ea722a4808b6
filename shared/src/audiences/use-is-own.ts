import { useCallback } from 'react';
import type { AcquisitionAgent } from '@/agents/model/record';
import { useAuthContext } from '@/core/auth';
import { belongsToAnother } from '@/core/ownership';

/** An administrator also sees the audiences of the member he looks at; the service lets only their owner change them. */
export function useIsOwn(): (agent: AcquisitionAgent | undefined) => boolean {
  const me = useAuthContext((state) => state.authData?.userId);
  return useCallback((agent) => !belongsToAnother(agent, me), [me]);
}
