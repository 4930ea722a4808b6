import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import {
  getOrganization,
  inviteOrganizationUser,
  MEMBERS_A_PAGE,
  readOrganizationUsers,
  removeOrganizationUser,
  transferSuperAdmin,
  updateOrganizationUserQuota,
} from './api';
import type { OrgContextValue } from './store';

const PAGE = { page_size: MEMBERS_A_PAGE };
const NO_ORGANIZATION = { error: '暂无团队信息', status: 404 };

interface OrgQuery {
  id: number;
  /** The user may be joining it, so that the current organisation says nothing. */
  isJoining: boolean;
}

type Actions = Pick<
  OrgContextValue,
  | 'refreshOrganization'
  | 'refreshMembers'
  | 'inviteOrganizationUser'
  | 'removeOrganizationUser'
  | 'transferSuperAdmin'
  | 'updateOrganizationUserQuota'
>;

export function createActions(
  { getState: get, setState: set }: StoreApi<OrgContextValue>,
  navigation: StoreApi<NavigationContextValue>,
): Actions {
  /**
   * Administrators can view the chats of a member. Deselects a member whose chats are no longer available, as the user
   * could not return to their own.
   */
  function deselectMissingMember(isAvailable: (userId: string) => boolean): void {
    const { selectedOrgMemberUserId: member, setSelectedOrgMemberUserId } = navigation.getState();
    if (member !== null && !isAvailable(member)) setSelectedOrgMemberUserId(null);
  }
  const queryOf = (requestedId: number | undefined): OrgQuery | null => {
    const id = requestedId ?? get().currentOrgId;
    if (id === null) console.error('refreshing failed: orgId is required');
    return id === null ? null : { id, isJoining: requestedId !== undefined };
  };
  /** Whether the user has left the organisation during the request. */
  const hasLeft = ({ id, isJoining }: OrgQuery): boolean => !isJoining && get().currentOrgId !== id;

  const organization = createStoreReading({
    read: ({ id }: OrgQuery) => getOrganization(id),
    outdatedByChangeOf: () => get().organization,
    show: (_status, answer, query) => answer && !hasLeft(query) && set({ organization: answer.data }),
  });
  const members = createStoreReading({
    read: ({ id }: OrgQuery) => readOrganizationUsers(id, PAGE),
    outdatedByChangeOf: () => get().members,
    show({ failure }, answer, query) {
      if (hasLeft(query)) return;
      if (answer) {
        set({ members: answer.data, membersOf: query.id, membersFailed: false });
        deselectMissingMember((userId) => answer.data.some(({ user_id }) => user_id === userId));
      } else if (failure) {
        // Does not keep the members of another organisation.
        const isOther = get().membersOf !== query.id;
        set({ membersFailed: true, ...(isOther && { members: [], membersOf: null }) });
      }
    },
  });

  /** Runs a change of the members, then refreshes organisation and members. */
  async function changeMembers(change: (id: number) => Promise<ApiResult>) {
    const id = get().currentOrgId;
    if (id === null) return NO_ORGANIZATION;
    const response = await change(id);
    const refreshed = Promise.all([get().refreshOrganization(), get().refreshMembers()]);
    // Failures are shown immediately; the refresh still runs, as only the response may have been lost.
    if (response.error === undefined) {
      await refreshed;
      // Retried, as the user would invite again a member who is missing in the list.
      if (get().membersFailed) await get().refreshMembers();
    }
    return response;
  }
  return {
    async refreshOrganization(requestedId) {
      const query = queryOf(requestedId);
      if (query) await organization.load(query);
      return get().organization;
    },
    async refreshMembers(requestedId) {
      const query = queryOf(requestedId);
      if (!query) return [];
      await members.load(query);
      return get().members;
    },
    inviteOrganizationUser: (invitee) => changeMembers((id) => inviteOrganizationUser(id, invitee)),
    removeOrganizationUser: (userId) => changeMembers((id) => removeOrganizationUser(id, userId)),
    async transferSuperAdmin(userId) {
      const response = await changeMembers((id) => transferSuperAdmin(id, userId));
      if (response.error === undefined) deselectMissingMember(() => false);
      return response;
    },
    async updateOrganizationUserQuota(userId, points) {
      const id = get().currentOrgId;
      if (id === null) return NO_ORGANIZATION;
      const response = await updateOrganizationUserQuota(id, userId, points);
      if (response.error === undefined)
        set(({ members: listed }) => ({
          members: listed.map((member) =>
            member.user_id === userId ? { ...member, quota: { ...member.quota, ...response.data } } : member,
          ),
        }));
      return response;
    },
  };
}
