import { parseCommaTags, serializeCommaTags } from '../comma-tags';
import { isEmailStyleEnabled, normalizeAgentEmailLength } from './email-style';
import type { MemberType } from '@/credit/types';
import { DEFAULT_AGENT_EMAIL_LENGTH, DEFAULT_AGENT_PRIORITY, DEFAULT_TARGET_LEAD_COUNT } from './options';
import {
  ACQUISITION_AGENT,
  type AcquisitionAgent,
  type AgentCreateRequest,
  type AgentPromptSlots,
} from './record';
import { normalizeTargetLeadCount } from './tier-limits';

/** The configuration of a new agent. */
export const buildDefaultPromptSlots = (): AgentPromptSlots => ({
  priority: { ...DEFAULT_AGENT_PRIORITY },
  run: { target_lead_count: DEFAULT_TARGET_LEAD_COUNT },
  contact_policy: {
    enabled: true,
    accepted_channels: ['email'],
    allow_generic_email: false,
    email_verification: 'disabled',
  },
  email_style: { enabled: false, language: 'auto', max_words: DEFAULT_AGENT_EMAIL_LENGTH },
});

/** The form of a new agent. A form has the type of the request that creates an agent, also for existing agents. */
export const buildDefaultCreateRequest = (): AgentCreateRequest => ({
  agent_type: ACQUISITION_AGENT,
  name: '',
  description: '',
  avatar_url: '🤝',
  prompt_slots: buildDefaultPromptSlots(),
});

/** Normalizes a stored agent or a smart fill. Markets may be joined with "、", and the mail length may be a label or a number. */
export function normalizeSlots(slots: AgentPromptSlots): AgentPromptSlots {
  const { icp, email_style } = slots;
  const countries = icp?.countries && serializeCommaTags(parseCommaTags(icp.countries.replaceAll('、', ',')));
  const max_words =
    normalizeAgentEmailLength(email_style?.max_words) ??
    (isEmailStyleEnabled(slots) ? DEFAULT_AGENT_EMAIL_LENGTH : undefined);
  return {
    ...slots,
    ...(countries ? { icp: { ...icp, countries } } : {}),
    ...(max_words ? { email_style: { ...email_style, max_words } } : {}),
  };
}

/** Limits the number of companies per run to what the user's membership allows. Returns the same form if it is allowed. */
export function withAllowedLeadCount(
  form: AgentCreateRequest,
  tier: MemberType,
  allowsAnyLeadCount: boolean,
): AgentCreateRequest {
  const { run } = form.prompt_slots;
  const target_lead_count = normalizeTargetLeadCount(run?.target_lead_count, tier, allowsAnyLeadCount);
  return target_lead_count === run?.target_lead_count
    ? form
    : { ...form, prompt_slots: { ...form.prompt_slots, run: { ...run, target_lead_count } } };
}

/** Builds the form of an existing agent. */
export const agentToForm = (agent: AcquisitionAgent): AgentCreateRequest => ({
  agent_type: agent.agent_type ?? ACQUISITION_AGENT,
  name: agent.name,
  description: agent.description ?? '',
  avatar_url: agent.avatar_url ?? null,
  prompt_slots: {
    ...normalizeSlots(agent.prompt_slots ?? {}),
    run: { target_lead_count: DEFAULT_TARGET_LEAD_COUNT, ...agent.prompt_slots?.run },
  },
});
