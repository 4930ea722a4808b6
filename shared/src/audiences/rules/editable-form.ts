import { agentToCreateRequest } from '@/agents/model/agent-form';
import type { AcquisitionAgent, AgentCreateRequest, AgentPromptSlots } from '@/agents/model/record';
import { normalizeTargetLeadCount } from '@/agents/model/tier-limits';
import type { MemberType } from '@/credit/types';

/** Builds the form of an audience. The number of companies per run is limited to the user's membership. */
export function buildEditableForm(
  agent: AcquisitionAgent,
  tier: MemberType,
  isInOrganization: boolean,
): AgentCreateRequest {
  const form = agentToCreateRequest(agent);
  const { run } = form.prompt_slots;
  const target_lead_count = normalizeTargetLeadCount(run?.target_lead_count, tier, isInOrganization);
  return { ...form, prompt_slots: { ...form.prompt_slots, run: { ...run, target_lead_count } } };
}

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
