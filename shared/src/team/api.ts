import {
  apiCall,
  readAllPages,
  readBody,
  readList,
  sendChange,
  wholeList,
  type ApiResult,
} from '@/core/http';
import { flag, listOf, number, record, text } from '@/core/http/read-record';
import type { Organization, OrganizationUser, OrgMemberQuota, OrgPointsAccount } from './types';

export const organizationPath = (id: number): string => `/organization/${encodeURIComponent(id)}`;
const memberPath = (id: number, userId: string): string =>
  `${organizationPath(id)}/user/${encodeURIComponent(userId)}`;

export const getOrganization = async (id: number): Promise<ApiResult<Organization>> =>
  readBody(await apiCall<Partial<Organization>>(organizationPath(id)), (organization) =>
    organization.id === undefined ? undefined : (organization as Organization),
  );

const readMember = record<OrganizationUser>(
  {
    user_id: text,
    nickname: text,
    username: text,
    email: text,
    phone: text,
    user_role: text,
    status: text,
    quota: record<OrgMemberQuota>({ quota_enabled: flag, quota_points: number, month_used_points: number }),
    created_at: text,
  },
  { required: ['user_id'] },
);

/** One page of the members; with a keyword only matches in name, e-mail or phone. */
const listOrganizationUsers = async (
  id: number,
  query: { page: number; page_size: number; keyword?: string },
): Promise<ApiResult<{ items: OrganizationUser[]; total?: number }>> =>
  readList(
    await apiCall<{ items?: unknown; total?: number }>(`${organizationPath(id)}/users`, {}, query),
    ({ items, total }) => ({ items: listOf(readMember)(items), total }),
  );

export const MEMBERS_A_PAGE = 100;

/** All members, or all matches of a keyword. */
export async function readOrganizationUsers(
  id: number,
  { page_size, keyword }: { page_size: number; keyword?: string },
): Promise<ApiResult<OrganizationUser[]>> {
  const response = wholeList(
    await readAllPages(
      (page) => listOrganizationUsers(id, { page, page_size, ...(keyword && { keyword }) }),
      ({ items, total }) => ({
        // `readAllPages` recognizes repeated items by their `id`.
        items: items.map((member) => ({ id: member.user_id, member })),
        total,
        size: page_size,
      }),
    ),
  );
  if (response.error !== undefined) return response;
  return { data: response.data.map(({ member }) => member), status: response.status };
}

export const getOrganizationUser = async (id: number, userId: string): Promise<ApiResult<OrganizationUser>> =>
  readBody(await apiCall(memberPath(id, userId)), readMember);

/** The organisation's points account, which also limits its seats. */
export const getOrganizationPoints = async (id: number): Promise<ApiResult<OrgPointsAccount>> =>
  readBody(await apiCall<Partial<OrgPointsAccount>>(`${organizationPath(id)}/points`), (found) =>
    typeof found.account_id === 'number' ? (found as OrgPointsAccount) : undefined,
  );

/** The phone number starts with the country code, without a plus sign. */
export type Invitee = { email: string } | { phone: string };
const isInvited = ({ status }: OrganizationUser): boolean => status === 'pending';
/** A second invitation would be rejected. */
export function inviteOrganizationUser(id: number, invitee: Invitee): Promise<ApiResult> {
  const address = 'email' in invitee ? invitee.email : invitee.phone;
  return sendChange(
    'POST',
    `${organizationPath(id)}/user`,
    { ...invitee, user_role: 'member' },
    {
      isCostly: true,
      read: () => readOrganizationUsers(id, { page_size: MEMBERS_A_PAGE, keyword: address }),
      // Somebody who has declined can be invited again.
      idsOf: (matchingMembers) => matchingMembers.filter(isInvited).map(({ user_id }) => user_id),
      find: (matchingMembers, isNew) =>
        matchingMembers.find(
          (member) =>
            isInvited(member) &&
            [member.email, member.phone?.replace(/^\+/, '')].includes(address) &&
            isNew(member.user_id),
        ),
    },
  );
}

export const removeOrganizationUser = (id: number, userId: string): Promise<ApiResult> =>
  sendChange('DELETE', memberPath(id, userId), null, {
    isCostly: false,
    isRepetitionRefused: true,
    read: async (): Promise<ApiResult<Organization | null>> => {
      const member = await getOrganizationUser(id, userId);
      if (member.error === undefined) return { ...member, data: null };
      // Whoever is no longer in the organisation gets 404 for all of it.
      return member.status === 404 ? getOrganization(id) : member;
    },
    find: (organization) => organization !== null || undefined,
  });

/** Null removes the quota; the member then spends their own points. */
export const updateOrganizationUserQuota = (
  id: number,
  userId: string,
  quota_points: number | null,
): Promise<ApiResult<OrgMemberQuota>> => {
  const quota_enabled = quota_points !== null;
  return sendChange(
    'PATCH',
    `${memberPath(id, userId)}/quota`,
    { quota_enabled, quota_points },
    {
      isCostly: false,
      read: () => getOrganizationUser(id, userId),
      find: ({ quota }) =>
        quota && quota.quota_enabled === quota_enabled && quota.quota_points === quota_points
          ? quota
          : undefined,
    },
    {
      parse: (response: ApiResult<Partial<OrgMemberQuota>>) =>
        readBody(response, (quota) =>
          typeof quota.quota_enabled === 'boolean' ? (quota as OrgMemberQuota) : undefined,
        ),
    },
  );
};

export const transferSuperAdmin = (id: number, userId: string): Promise<ApiResult> =>
  sendChange(
    'POST',
    `${organizationPath(id)}/transfer-super-admin`,
    { new_super_admin_user_id: userId },
    {
      isCostly: false,
      isRepetitionRefused: true,
      read: () => getOrganizationUser(id, userId),
      find: ({ user_role }) => user_role === 'super_admin' || undefined,
    },
  );

/** `OrgInvitationModal` reads afterwards whether the user is a member. */
export const respondOrganizationInvitation = (id: number, action: 'accept' | 'reject') =>
  sendChange('POST', `${organizationPath(id)}/user/invitation`, { action }, 'followed');

interface JoinedOrganization {
  id: number;
  organization_id: number;
  organization_name: string;
}
interface Rejection {
  error?: string | { description?: string };
  description?: string;
}
const REJECTED: readonly number[] = [400, 404, 409];

function rejectionText({ error, description }: Rejection): string {
  const reason = typeof error === 'string' ? error : error?.description;
  return reason || description || '加入组织失败';
}

/** Joins the organisation of an invitation code. The caller reads afterwards whether the user is a member. */
export async function joinOrganizationByInvite(
  code: string,
  token?: string | null,
): Promise<ApiResult<JoinedOrganization>> {
  const trimmed = code.trim();
  if (!trimmed) return { error: '请输入邀请码', status: 400 };
  const response = await sendChange<JoinedOrganization & Rejection>(
    'POST',
    '/organization/join-by-invite',
    { code: trimmed },
    'followed',
    { token },
  );
  if (REJECTED.includes(response.status)) return { ...response, error: rejectionText(response.data ?? {}) };
  return readBody(response, (joined) => (typeof joined.id === 'number' ? joined : undefined));
}
