import { agentToCreateRequest, withAllowedLeadCount } from '@/agents/model/agent-form';
import type { AcquisitionAgent, AgentCreateRequest, AgentPromptSlots } from '@/agents/model/record';
import type { MemberType } from '@/credit/types';

/** Builds the form of an audience. The number of companies per run is limited to the user's membership. */
export const buildEditableForm = (
  agent: AcquisitionAgent,
  tier: MemberType,
  allowsAnyLeadCount: boolean,
): AgentCreateRequest => withAllowedLeadCount(agentToCreateRequest(agent), tier, allowsAnyLeadCount);

/**
 * The conditions to send. Markets, products and company types, and an unchanged number of companies, are sent as stored,
 * because the form shows them normalized.
 * @param opened the form before the user's edits
 * @param stored the record from which that form was built
 */
export function conditionsToSave(
  form: AgentPromptSlots,
  opened: AgentPromptSlots,
  stored: AgentPromptSlots = {},
): AgentPromptSlots {
  const { countries, company_types } = stored.icp ?? {};
  const isCountUnchanged = form.run?.target_lead_count === opened.run?.target_lead_count;
  return {
    ...form,
    seller: { ...form.seller, main_products: stored.seller?.main_products },
    icp: { ...form.icp, countries, company_types },
    run: isCountUnchanged ? stored.run : form.run,
  };
}
