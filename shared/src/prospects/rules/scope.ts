import { belongsToAnother, isMissingId, sameId, type UserId } from '@/core/ownership';
import type { UserInfo } from '@/navigation/types';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';

/** Access rules: administrators can also view their members' companies and tags, and operate their assistants. */

type Role = Pick<UserInfo, 'org_role' | 'user_role' | 'org_status'>;

/** Leaves out colleagues' companies, which an administrator's lists contain. */
export const withoutColleagues = (
  companies: readonly ProspectCompany[],
  userId: UserId,
): readonly ProspectCompany[] =>
  companies.some((company) => belongsToAnother(company, userId))
    ? companies.filter((company) => !belongsToAnother(company, userId))
    : companies;

/** Returns all companies if there is no user id. */
export const filterCompaniesByUserId = (
  companies: readonly ProspectCompany[],
  userId: UserId,
): readonly ProspectCompany[] =>
  isMissingId(userId) ? companies : companies.filter(({ user_id }) => sameId(user_id, userId));

/** Returns all tags if there is no user id. */
const filterTagsByUserId = (
  tags: readonly ProspectTag[],
  userId: UserId,
  includeUnowned = false,
): readonly ProspectTag[] =>
  isMissingId(userId)
    ? tags
    : tags.filter(({ user_id }) => (isMissingId(user_id) ? includeUnowned : sameId(user_id, userId)));

export const isOrgAdminUser = (user: Role | null | undefined): boolean =>
  (!!user?.org_role?.includes('admin') || user?.user_role === 'super_admin') && user.org_status === 'active';

export interface TagScope {
  /** The owner of the prospects on this screen; missing if it follows `selectedMember`. */
  member?: UserId;
  /** The member that an administrator has selected for all screens. */
  selectedMember: UserId;
  userId: UserId;
  userInfo: Role | null;
}

/**
 * Returns the tags that apply to the visible prospects. Users who are not administrators get all tags that the
 * service sent.
 */
export function scopeTags(tags: readonly ProspectTag[], scope: TagScope): readonly ProspectTag[] {
  const { member, selectedMember, userId, userInfo } = scope;
  if (!isOrgAdminUser(userInfo)) return tags;
  // Tags without an owner are offered only for the administrator's own prospects.
  const isOwn = isMissingId(member) ? isMissingId(selectedMember) : sameId(member, userId);
  const owner = [member, selectedMember, userId].find((id) => !isMissingId(id));
  return filterTagsByUserId(tags, owner, isOwn);
}

interface Agent {
  user_id?: UserId;
  organization_id?: UserId;
}
interface AgentAccess {
  userId: UserId;
  userInfo: (Role & Pick<UserInfo, 'org_id'>) | null;
}

const isOwnAgent = (agent: Agent | null | undefined, { userId }: AgentAccess): boolean =>
  sameId(agent?.user_id, userId);

/** True for own assistants and, for administrators, those of the organisation. */
export const canOperateAgent = (agent: Agent | null | undefined, access: AgentAccess): boolean =>
  isOwnAgent(agent, access) ||
  (isOrgAdminUser(access.userInfo) && sameId(access.userInfo?.org_id, agent?.organization_id));
