import { useEffect } from 'react';
import type { Reading } from '@/core/reading';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ProspectSeaGroup } from '@/prospects/data/sea-group';
import { useProspectTotal } from '@/prospects/grouping/use-prospect-total';
import { useSeaGroups } from '@/prospects/grouping/use-sea-groups';
import { isOrgAdminUser } from '@/prospects/rules/scope';
import { useSendingAccounts } from '../../accounts/use-sending-accounts';

export interface FormSources extends ReturnType<typeof useSendingAccounts> {
  seaGroups: Reading<ProspectSeaGroup[]>;
  prospectTotal: number | null;
  poolTotal: number | null;
  /** After prospects were added or moved. */
  countAgain: () => Promise<void>;
}

/** Everything that the form of an assistant offers to choose from. */
export function useFormSources(agentId: number | null): FormSources {
  const member = useNavigationContext(({ userInfo }) =>
    isOrgAdminUser(userInfo) ? userInfo?.user_id : undefined,
  );
  const accounts = useSendingAccounts();
  const seaGroups = useSeaGroups();
  const prospects = useProspectTotal(member ? { specific_user_id: member } : {});
  const pool = useProspectTotal(agentId ? { outreach_agent_id: agentId, lifecycle: 'active' } : null);
  const { retry: readGroups } = seaGroups;
  const { retry: countProspects } = prospects;
  useEffect(() => {
    // Prospects may have been moved in another window meanwhile.
    const look = () => {
      if (document.visibilityState !== 'visible') return;
      void readGroups();
      void countProspects();
    };
    document.addEventListener('visibilitychange', look);
    return () => document.removeEventListener('visibilitychange', look);
  }, [readGroups, countProspects]);
  return {
    ...accounts,
    seaGroups,
    prospectTotal: prospects.data ?? null,
    poolTotal: pool.data ?? null,
    countAgain: async () => {
      await Promise.all([readGroups(), countProspects()]);
    },
  };
}
