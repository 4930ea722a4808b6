import type { StoreApi } from 'zustand';
import type { ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { latestRun } from '@/platform/latest-run';
import {
  getOrganization,
  getOrganizationUser,
  inviteOrganizationUser,
  readOrganizationUsers,
  removeOrganizationUser,
  transferSuperAdmin,
  updateOrganizationUserQuota,
  type Invited,
} from './api';
import type { OrgContextValue } from './store';
import type { OrganizationUser } from './types';

const PAGE = { page_size: 100 };
const NO_ORGANIZATION = { error: '暂无团队信息', status: 404 };

type OfMember<Answer> = (id: number, userId: string) => Promise<Answer>;
const hasGone: OfMember<boolean> = async (id, userId) =>
  (await getOrganizationUser(id, userId)).status === 404 && (await getOrganization(id)).error === undefined;
const leads: OfMember<boolean> = async (id, userId) => {
  const { data, error } = await getOrganizationUser(id, userId);
  return error === undefined && data.user_role === 'super_admin';
};

/** Made again because its answer was lost, a change is refused: then the member tells whether it was made. */
const lookingUp =
  (change: OfMember<ApiResult>, isMade: OfMember<boolean>): OfMember<ApiResult> =>
  async (id, userId) => {
    const answer = await change(id, userId);
    return answer.error !== undefined && (await isMade(id, userId)) ? { data: null, status: 200 } : answer;
  };
const remove = lookingUp(removeOrganizationUser, hasGone);
const handOver = lookingUp(transferSuperAdmin, leads);

/** Invited once more because the answer was lost, they would be refused. */
const invite = async (id: number, invited: Invited): Promise<ApiResult> => {
  const address = 'email' in invited ? invited.email : invited.phone;
  return resolveOutcome<unknown, OrganizationUser[]>(
    await inviteOrganizationUser(id, invited),
    () => readOrganizationUsers(id, { ...PAGE, keyword: address }),
    (found) =>
      found.find(
        ({ email, phone, status }) =>
          status === 'pending' && [email, phone?.replace(/^\+/, '')].includes(address),
      ),
  );
};

type Loads = Pick<
  OrgContextValue,
  | 'refreshOrganization'
  | 'refreshMembers'
  | 'inviteOrganizationUser'
  | 'removeOrganizationUser'
  | 'transferSuperAdmin'
  | 'updateOrganizationUserQuota'
>;

export function createLoads(
  { getState: get, setState: set }: StoreApi<OrgContextValue>,
  navigation: StoreApi<NavigationContextValue>,
): Loads {
  const [nextOrganization, nextMembers] = [latestRun(), latestRun()];
  /** Whose chats can be looked at no more would hide the user's own, and offer no way out. */
  function keepMemberOnShow(isStillThere: (userId: string) => boolean): void {
    const { selectedOrgMemberUserId: member, setSelectedOrgMemberUserId } = navigation.getState();
    if (member !== null && !isStillThere(member)) setSelectedOrgMemberUserId(null);
  }
  const resolveOrgId = (id: number | undefined): number | null => {
    const resolved = id ?? get().currentOrgId;
    if (resolved === null) console.error('resolveOrgId failed: orgId is required');
    return resolved;
  };
  /** The user may have left it while its data were on their way. */
  const hasLeft = (id: number, given: number | undefined): boolean =>
    given === undefined && get().currentOrgId !== id;

  /** Changes who belongs to the organisation. */
  async function changeMembers(change: (id: number) => Promise<ApiResult>) {
    const id = get().currentOrgId;
    if (id === null) return NO_ORGANIZATION;
    const answer = await change(id);
    const reading = Promise.all([get().refreshOrganization(), get().refreshMembers()]);
    // A failure is told at once; perhaps only the answer was lost.
    if (answer.error === undefined) {
      await reading;
      // Whoever is missing in the list would be invited again.
      if (get().membersFailed) await get().refreshMembers();
    }
    return answer;
  }
  return {
    async refreshOrganization(given) {
      const id = resolveOrgId(given);
      if (id === null) return get().organization;
      const isCurrent = nextOrganization();
      const { data, error } = await getOrganization(id);
      if (error !== undefined) console.error('refreshOrganization', error);
      else if (isCurrent() && !hasLeft(id, given)) set({ organization: data });
      return get().organization;
    },
    async refreshMembers(given) {
      const id = resolveOrgId(given);
      if (id === null) return [];
      const isCurrent = nextMembers();
      const { data, error } = await readOrganizationUsers(id, PAGE);
      if (!isCurrent() || hasLeft(id, given)) return get().members;
      if (error === undefined) {
        set({ members: data, membersOf: id, membersFailed: false });
        keepMemberOnShow((userId) => data.some(({ user_id }) => user_id === userId));
      } else {
        console.error('refreshMembers', error);
        // Those of another organisation must not stay when its own cannot be read.
        set(({ members, membersOf }) =>
          membersOf === id
            ? { members, membersFailed: true }
            : { members: [], membersOf: null, membersFailed: true },
        );
      }
      return get().members;
    },
    inviteOrganizationUser: (invited) => changeMembers((id) => invite(id, invited)),
    removeOrganizationUser: (userId) => changeMembers((id) => remove(id, userId)),
    async transferSuperAdmin(userId) {
      const answer = await changeMembers((id) => handOver(id, userId));
      if (answer.error === undefined) keepMemberOnShow(() => false);
      return answer;
    },
    async updateOrganizationUserQuota(userId, points) {
      const id = get().currentOrgId;
      if (id === null) return NO_ORGANIZATION;
      const answer = await resolveOutcome(
        await updateOrganizationUserQuota(id, userId, points),
        () => getOrganizationUser(id, userId),
        ({ quota }) =>
          quota && quota.quota_enabled === (points !== null) && quota.quota_points === points
            ? quota
            : undefined,
      );
      if (answer.error === undefined && get().currentOrgId === id)
        set(({ members }) => ({
          members: members.map((member) =>
            member.user_id === userId ? { ...member, quota: { ...member.quota, ...answer.data } } : member,
          ),
        }));
      return answer;
    },
  };
}
