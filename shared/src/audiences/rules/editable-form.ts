import { agentToCreateRequest } from '@/agents/model/new-agent';
import type { AcquisitionAgent, AgentCreateRequest, AgentPromptSlots } from '@/agents/model/record';
import { normalizeTargetLeadCount } from '@/agents/model/tier-limits';
import type { MemberType } from '@/credit/types';

/** The form that changes an audience, with as many companies a run as this user may choose. */
export function buildEditableForm(
  agent: AcquisitionAgent,
  tier: MemberType,
  isMember: boolean,
): AgentCreateRequest {
  const form = agentToCreateRequest(agent);
  const { run } = form.prompt_slots;
  const target_lead_count = normalizeTargetLeadCount(run?.target_lead_count, tier, isMember);
  return { ...form, prompt_slots: { ...form.prompt_slots, run: { ...run, target_lead_count } } };
}

/**
 * What is sent of the form. Markets, products and kinds of companies stay as they are stored, and so does the number of
 * companies that nobody has chosen anew: the form only shows them in a way of its own.
 */
export function conditionsToSave(
  form: AgentPromptSlots,
  opened: AgentPromptSlots,
  stored: AgentPromptSlots = {},
): AgentPromptSlots {
  const { countries, company_types } = stored.icp ?? {};
  const keepsCount = form.run?.target_lead_count === opened.run?.target_lead_count;
  return {
    ...form,
    seller: { ...form.seller, main_products: stored.seller?.main_products },
    icp: { ...form.icp, countries, company_types },
    run: keepsCount ? stored.run : form.run,
  };
}
