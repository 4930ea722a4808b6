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
  /** Call after adding or moving prospects. */
  reloadCounts: () => Promise<void>;
}

/** Loads the options of an assistant's form: accounts, groups and their counts. */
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
    // Prospects may have been moved in another window.
    const reload = () => {
      if (document.visibilityState !== 'visible') return;
      void readGroups();
      void countProspects();
    };
    document.addEventListener('visibilitychange', reload);
    return () => document.removeEventListener('visibilitychange', reload);
  }, [readGroups, countProspects]);
  return {
    ...accounts,
    seaGroups,
    prospectTotal: prospects.data ?? null,
    poolTotal: pool.data ?? null,
    reloadCounts: async () => {
      await Promise.all([readGroups(), countProspects()]);
    },
  };
}
