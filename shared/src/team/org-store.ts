/*
 * Defines the store behind `OrgProvider` and `useOrgContext`, built with `defineSimpleStore`
 * around a zustand store. Its initial state has no members, and both refresh functions resolve at
 * once without changing anything. Readers select from it through the hook, which belongs inside
 * the provider.
 */
import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

export interface OrganizationUser {
  user_id: string;
  nickname: string | null;
  username: string | null;
  email: string | null;
  user_role: string | null;
  status: string;
  created_at: string;
  quota_enabled: boolean;
  quota_points: number;
  month_used_points: number;
}

/** The organisation of the signed-in user and its members. */
export interface OrgState {
  members: OrganizationUser[];
  refreshOrganization(id: number): Promise<void>;
  refreshMembers(id: number): Promise<void>;
}

const store = defineSimpleStore('an OrgProvider', 'useOrgContext', () =>
  createStore<OrgState>(() => ({
    members: [],
    refreshOrganization: async () => {},
    refreshMembers: async () => {},
  })),
);
export const OrgProvider = store.Provider;
export const useOrgContext = store.useContext;
