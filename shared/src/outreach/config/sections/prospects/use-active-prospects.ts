import { useMemo } from 'react';
import { useAuthContext } from '@/core/auth';
import { loadedData, useReading, withData, type Reading } from '@/core/reading';
import type { ProspectCompany } from '@/prospects/data/company';
import { fetchAllProspectCompanies } from '@/prospects/data/pages';
import { filterCompaniesByUserId } from '@/prospects/rules/scope';

export interface ProspectScope {
  /** An assistant's pool; takes precedence over the group. */
  agentId?: number | null | undefined;
  seaGroupId?: number | null | undefined;
}

/**
 * The user's active companies: those in a pool, in a group, or all. Components with the same scope share one request.
 */
export function useActiveProspects(
  scope: ProspectScope | null,
): Reading<readonly ProspectCompany[]> & { hasColleagues: boolean } {
  const agentId = scope?.agentId ?? null;
  const seaGroupId = agentId ? null : (scope?.seaGroupId ?? null);
  const userId = useAuthContext(({ authData }) => authData?.userId ?? null);
  const reading = useReading<readonly ProspectCompany[]>(
    scope && ['outreach-prospects', agentId, seaGroupId],
    (signal) =>
      fetchAllProspectCompanies(
        {
          lifecycle: 'active',
          ...(agentId && { outreach_agent_id: agentId }),
          ...(seaGroupId && { sea_group_id: seaGroupId }),
        },
        { signal, pageSize: 200 },
      ),
  );
  const data = loadedData(reading);
  const own = useMemo(() => data && filterCompaniesByUserId(data, userId), [data, userId]);
  return {
    ...withData(reading, own),
    /** There are companies of colleagues, which an administrator gets too. They are left out. */
    hasColleagues: data?.length !== own?.length,
  };
}
