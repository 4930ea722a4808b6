import { useCallback, useState, type ReactNode } from 'react';
import { createStore } from 'zustand';
import { useAccountLoad } from '@/core/auth';
import { latestRun } from '@/platform/latest-run';
import { createStoreContext } from '@/platform/store-context';
import { useNavigationContext } from '@/navigation/navigation-context';
import { getOrganization, listOrganizationUsers } from './api';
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

const PAGE = { page: 1, page_size: 100 };

const createOrgStore = () =>
  createStore<OrgState>((set, get) => {
    const [nextOrganization, nextMembers] = [latestRun(), latestRun()];
    /** Whose members are held: those of another organisation must not stay when its own cannot be read. */
    let membersOf: number | null = null;
    const resolveOrgId = (id: number | undefined): number | null => {
      const resolved = id ?? get().currentOrgId;
      if (resolved === null) console.error('resolveOrgId failed: orgId is required');
      return resolved;
    };
    return {
      organization: null,
      currentOrgId: null,
      members: [],
      membersFailed: false,
      setCurrentOrgId: (currentOrgId) =>
        set({ currentOrgId, ...(currentOrgId === null ? { members: [] } : {}) }),

      async refreshOrganization(given) {
        const id = resolveOrgId(given);
        if (id === null) return get().organization;
        const isCurrent = nextOrganization();
        const { data, error } = await getOrganization(id);
        if (error) console.error('refreshOrganization', error);
        else if (data && isCurrent()) set({ organization: data });
        return get().organization;
      },
      async refreshMembers(given) {
        const id = resolveOrgId(given);
        if (id === null) return [];
        const isCurrent = nextMembers();
        const { data, error } = await listOrganizationUsers(id, PAGE);
        if (!isCurrent()) return get().members;
        const members = error ? undefined : data?.items;
        if (!members) console.error('refreshMembers', error);
        set((state) => ({
          members: members ?? (membersOf === id ? state.members : []),
          membersFailed: !members,
        }));
        membersOf = id;
        return get().members;
      },
    };
  });

const context = createStoreContext<OrgState>('useOrgContext must be used within an OrgProvider');
export const useOrgContext = context.useContext;

export function OrgProvider({ children }: { children?: ReactNode }) {
  const [store] = useState(createOrgStore);
  const orgId = useNavigationContext((state) => state.userInfo?.org_id ?? 0);
  useAccountLoad(
    useCallback(async () => {
      if (!orgId) return true;
      const { setCurrentOrgId, refreshOrganization, refreshMembers } = store.getState();
      setCurrentOrgId(orgId);
      await Promise.all([refreshOrganization(), refreshMembers()]);
      return !store.getState().membersFailed;
    }, [store, orgId]),
  );
  return <context.Provider store={store}>{children}</context.Provider>;
}
