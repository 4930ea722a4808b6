import type { OutreachPoolMember } from '../../model/member';

/** One company can wait in the pools of several assistants. */
export const poolMemberKey = (agentId: number, companyId: number): string => `${agentId}:${companyId}`;
/** `agentId` is the assistant in whose list it stands, for a record that does not say. */
export const memberSelectionKey = (member: OutreachPoolMember, agentId: number | null = null): string =>
  poolMemberKey(member.agent_id ?? agentId ?? 0, member.company_basic_id);
