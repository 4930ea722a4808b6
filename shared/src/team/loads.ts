import type { StoreApi } from 'zustand';
import { latestRun } from '@/platform/latest-run';
import { getOrganization, listOrganizationUsers } from './api';
import type { OrgState } from './store';

const PAGE = { page: 1, page_size: 100 };

type Loads = Pick<OrgState, 'refreshOrganization' | 'refreshMembers'>;

export function createLoads({ getState: get, setState: set }: StoreApi<OrgState>): Loads {
  const [nextOrganization, nextMembers] = [latestRun(), latestRun()];
  /** Whose members are held: those of another organisation must not stay when its own cannot be read. */
  let membersOf: number | null = null;
  const resolveOrgId = (id: number | undefined): number | null => {
    const resolved = id ?? get().currentOrgId;
    if (resolved === null) console.error('resolveOrgId failed: orgId is required');
    return resolved;
  };
  return {
    async refreshOrganization(given) {
      const id = resolveOrgId(given);
      if (id === null) return get().organization;
      const isCurrent = nextOrganization();
      const { data, error } = await getOrganization(id);
      if (error !== undefined) console.error('refreshOrganization', error);
      else if (isCurrent()) set({ organization: data });
      return get().organization;
    },
    async refreshMembers(given) {
      const id = resolveOrgId(given);
      if (id === null) return [];
      const isCurrent = nextMembers();
      const { data, error } = await listOrganizationUsers(id, PAGE);
      if (!isCurrent()) return get().members;
      const members = error === undefined ? data.items : undefined;
      if (!members) console.error('refreshMembers', error);
      set((state) => ({
        members: members ?? (membersOf === id ? state.members : []),
        membersFailed: !members,
      }));
      membersOf = id;
      return get().members;
    },
  };
}
