import type { OutreachPoolMember } from '../../model/member';

/** The key includes the assistant because one company can be in several pools. */
export const poolMemberKey = (agentId: number, companyId: number): string => `${agentId}:${companyId}`;
/** `agentId` is used when the record has no assistant of its own. */
export const memberSelectionKey = (member: OutreachPoolMember, agentId: number | null = null): string =>
  poolMemberKey(member.agent_id ?? agentId ?? 0, member.company_basic_id);
