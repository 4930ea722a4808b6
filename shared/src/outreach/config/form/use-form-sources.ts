import { useEffect } from 'react';
import { loadedData, type Reading } from '@/core/reading';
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

/** Loads the accounts and groups that an assistant's form offers, and the numbers of prospects. */
export function useFormSources(agentId: number | null): FormSources {
  const adminUserId = useNavigationContext(({ userInfo }) =>
    isOrgAdminUser(userInfo) ? userInfo?.user_id : undefined,
  );
  const accounts = useSendingAccounts();
  const seaGroups = useSeaGroups();
  // Administrators would otherwise count the prospects of all members.
  const prospects = useProspectTotal(adminUserId ? { specific_user_id: adminUserId } : {});
  const pool = useProspectTotal(agentId ? { outreach_agent_id: agentId, lifecycle: 'active' } : null);
  const { retry: reloadGroups } = seaGroups;
  const { retry: recountProspects } = prospects;
  useEffect(() => {
    // Prospects may have been moved in another window.
    const reload = () => {
      if (document.visibilityState !== 'visible') return;
      void reloadGroups();
      void recountProspects();
    };
    document.addEventListener('visibilitychange', reload);
    return () => document.removeEventListener('visibilitychange', reload);
  }, [reloadGroups, recountProspects]);
  return {
    ...accounts,
    seaGroups,
    prospectTotal: loadedData(prospects) ?? null,
    poolTotal: loadedData(pool) ?? null,
    reloadCounts: async () => {
      await Promise.all([reloadGroups(), recountProspects()]);
    },
  };
}
