import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { navigationContext } from '@/navigation/navigation-context';
import { onFirstUse } from '@/platform/on-first-use';
import type { Organization, OrganizationUser } from './types';

export type * from './types';

/** The organisation of the signed-in user and its first 100 members. */
export interface OrgState {
  organization: Organization | null;
  currentOrgId: number | null;
  members: OrganizationUser[];
  /** The last reading of the members failed; the old ones stay. */
  membersFailed: boolean;
  setCurrentOrgId(id: number | null): void;
  /** Without a number: the current organisation. */
  refreshOrganization(id?: number): Promise<Organization | null>;
  refreshMembers(id?: number): Promise<OrganizationUser[]>;
}

const org = defineAccountStore(
  'an OrgProvider',
  'useOrgContext',
  (_auth, navigation) => {
    const loads = onFirstUse(async () => (await import('./loads')).createLoads(store));
    const store: StoreApi<OrgState> = createStore((set) => ({
      organization: null,
      currentOrgId: null,
      members: [],
      membersFailed: false,
      setCurrentOrgId: (currentOrgId) =>
        set({ currentOrgId, ...(currentOrgId === null ? { members: [] } : {}) }),
      refreshOrganization: async (id) => (await loads()).refreshOrganization(id),
      refreshMembers: async (id) => (await loads()).refreshMembers(id),
    }));
    const orgOfUser = ({ userInfo } = navigation.getState()) => userInfo?.org_id ?? 0;
    return {
      store,
      async load() {
        if (!orgOfUser()) return true;
        const { setCurrentOrgId, refreshOrganization, refreshMembers } = store.getState();
        setCurrentOrgId(orgOfUser());
        await Promise.all([refreshOrganization(), refreshMembers()]);
        return !store.getState().membersFailed;
      },
      follow: (reload) =>
        navigation.subscribe((now, before) => {
          if (orgOfUser(now) !== orgOfUser(before)) reload();
        }),
    };
  },
  navigationContext.useStoreApi,
);
export const OrgProvider = org.Provider;
export const useOrgContext = org.useContext;
