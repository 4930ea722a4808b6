import { agentToForm, withAllowedLeadCount } from '@/agents/model/agent-form';
import type { AcquisitionAgent, AgentCreateRequest } from '@/agents/model/record';
import type { MemberType } from '@/credit/types';

/** Builds the form of an audience. The number of companies per run is limited to the user's membership. */
export const buildEditableForm = (
  agent: AcquisitionAgent,
  tier: MemberType,
  allowsAnyLeadCount: boolean,
): AgentCreateRequest => withAllowedLeadCount(agentToForm(agent), tier, allowsAnyLeadCount);
