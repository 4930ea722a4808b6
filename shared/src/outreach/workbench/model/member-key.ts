import type { OutreachPoolMember } from '../../model/member';

/** The key includes the assistant because one company can be in several pools. */
export const poolMemberKey = (agentId: number, companyId: number): string => `${agentId}:${companyId}`;
export const memberSelectionKey = ({ agent_id = 0, company_basic_id }: OutreachPoolMember): string =>
  poolMemberKey(agent_id, company_basic_id);
