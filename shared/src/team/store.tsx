import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import type { ApiResult } from '@/core/http';
import { navigationContext } from '@/navigation/navigation-context';
import { accountActions } from '@/core/auth/account-actions';
import type { Invitee } from './api';
import type { Organization, OrganizationUser, OrgMemberQuota } from './types';

export type * from './types';

/** The organisation of the signed-in user and its members. */
export interface OrgContextValue {
  organization: Organization | null;
  currentOrgId: number | null;
  members: OrganizationUser[];
  /** The organisation of `members`; null while none are loaded. */
  membersOf: number | null;
  /** The last refresh of the members failed; the previous ones stay. */
  membersFailed: boolean;
  setCurrentOrgId(id: number | null): void;
  /** By default refreshes the current organisation. */
  refreshOrganization(id?: number): Promise<Organization | null>;
  refreshMembers(id?: number): Promise<OrganizationUser[]>;
  /** These change the current organisation and refresh the affected data. */
  inviteOrganizationUser(invitee: Invitee): Promise<ApiResult>;
  removeOrganizationUser(userId: string): Promise<ApiResult>;
  transferSuperAdmin(userId: string): Promise<ApiResult>;
  /** Null removes the quota. */
  updateOrganizationUserQuota(userId: string, points: number | null): Promise<ApiResult<OrgMemberQuota>>;
}

const NO_ORGANIZATION = { organization: null, currentOrgId: null, members: [], membersOf: null };

const org = defineAccountStore(
  'an OrgProvider',
  'useOrgContext',
  (_auth, navigation) => {
    const loadActions = accountActions(async () =>
      (await import('./actions')).createActions(store, navigation),
    );
    const store: StoreApi<OrgContextValue> = createStore((set) => ({
      ...NO_ORGANIZATION,
      membersFailed: false,
      setCurrentOrgId: (currentOrgId) => set(currentOrgId === null ? NO_ORGANIZATION : { currentOrgId }),
      refreshOrganization: async (id) => (await loadActions()).refreshOrganization(id),
      refreshMembers: async (id) => (await loadActions()).refreshMembers(id),
      inviteOrganizationUser: async (invitee) => (await loadActions()).inviteOrganizationUser(invitee),
      removeOrganizationUser: async (userId) => (await loadActions()).removeOrganizationUser(userId),
      transferSuperAdmin: async (userId) => (await loadActions()).transferSuperAdmin(userId),
      updateOrganizationUserQuota: async (userId, points) =>
        (await loadActions()).updateOrganizationUserQuota(userId, points),
    }));
    /** Null for a user without an organisation; undefined until the user record is loaded. */
    const orgOfUser = ({ userInfo } = navigation.getState()) =>
      userInfo ? userInfo.org_id || null : undefined;
    return {
      store,
      async load() {
        const id = orgOfUser();
        if (id === undefined) return true;
        const { setCurrentOrgId, refreshOrganization, refreshMembers } = store.getState();
        // Clears the members if the user has left.
        setCurrentOrgId(id);
        if (id === null) return true;
        await Promise.all([refreshOrganization(), refreshMembers()]);
        return !store.getState().membersFailed;
      },
      follow: (reload) =>
        navigation.subscribe((state, previous) => {
          if (orgOfUser(state) !== orgOfUser(previous)) reload();
        }),
    };
  },
  navigationContext.useStoreApi,
);
export const OrgProvider = org.Provider;
export const useOrgContext = org.useContext;
