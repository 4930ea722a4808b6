import { isRecord } from '@/platform/is-record';
import { OUTREACH_AGENT, type AgentCreateRequest } from '@/agents/model/record';
import { resolveOutreachAvatarId } from './assistant-avatar';
import type { OutreachAssistant } from './assistant';
import { resolveOutreachEmailAuthoringMode } from './authoring-mode';
import { normalizeOutreachChannels } from './channels';
import { buildDefaultOutreachEmailSteps } from './email-sequence';
import type { OutreachForm, OutreachPromptSlots, StoredOutreachPromptSlots } from './form';
import { legacyTemplateSteps, normalizeEmailDesignerSteps } from './stored-email-steps';
import { DEFAULT_TIMEZONE } from './timezones';
import { DEFAULT_WORKDAYS } from './workdays';

export const DEFAULT_OUTREACH_AVATAR_ID = 'outreach_avatar_01';

export const buildDefaultOutreachPromptSlots = (): OutreachPromptSlots => ({
  email: {
    signature: '',
    product_images: [],
    first_email_image: false,
    quote_previous: true,
    email_designer: { authoring_mode: 'points', steps: buildDefaultOutreachEmailSteps() },
  },
  sender: { sender_name: '', value_props: '', sender_title: '' },
  company: { company_name: '' },
  prospect: {
    sea_group_ids: [],
    target_products: [],
    target_profile_description: '',
    targeting: {
      mode: 'profile',
      countries: [],
      company_types: [],
      contact_requirements: ['email_verified'],
    },
  },
  schedule: {
    enabled: true,
    timezone: DEFAULT_TIMEZONE,
    workdays: DEFAULT_WORKDAYS,
    work_hours: '09:00-17:00',
    execution_mode: 'semi_auto',
    pool_capacity: 50,
    linkedin_account_id: null,
    email_account_id: null,
    channels: ['email'],
  },
  copy_policy: { talking_hooks: [], send_preferences: [], send_prohibitions: [] },
});

/** Fields where null is a valid value; elsewhere null counts as missing. */
const NULLABLE_FIELDS = new Set(['pool_capacity', 'linkedin_account_id', 'email_account_id']);

function fillDefaults(
  defaults: Record<string, unknown>,
  stored: Record<string, unknown>,
): Record<string, unknown> {
  const merged = { ...defaults };
  for (const [name, value] of Object.entries(stored)) {
    const defaultValue = defaults[name];
    if (value === undefined || (value === null && !NULLABLE_FIELDS.has(name))) continue;
    if (isRecord(defaultValue) && isRecord(value)) merged[name] = fillDefaults(defaultValue, value);
    // A section or list is never replaced by a value of another type.
    else if (!isRecord(defaultValue) && (!Array.isArray(defaultValue) || Array.isArray(value)))
      merged[name] = value;
  }
  return merged;
}

/**
 * Adds defaults for missing fields and for an empty sequence of mails. Other values stay unchanged, also empty lists, empty
 * texts and half-typed input.
 */
export function mergeOutreachPromptSlots(
  slots: StoredOutreachPromptSlots | null | undefined,
): OutreachPromptSlots {
  const stored = slots ?? {};
  const whole = fillDefaults(
    { ...buildDefaultOutreachPromptSlots() },
    { ...stored },
  ) as unknown as OutreachPromptSlots;
  // Not from the defaults: older assistants have stored their mails elsewhere, and no authoring mode.
  const designer = stored.email?.email_designer;
  const steps = designer?.steps?.length ? designer.steps : legacyTemplateSteps(stored);
  const authoring_mode = resolveOutreachEmailAuthoringMode({ ...designer, steps });
  return { ...whole, email: { ...whole.email, email_designer: { authoring_mode, steps } } };
}

/**
 * Adds defaults and normalizes mails and channels; for data from and to the service. Unreleased channels are removed:
 * they would require an account, and the form cannot deselect them.
 */
function normalizePromptSlots(stored: StoredOutreachPromptSlots | null | undefined): OutreachPromptSlots {
  const slots = mergeOutreachPromptSlots(stored);
  const { email_designer } = slots.email;
  const steps = normalizeEmailDesignerSteps(email_designer.steps);
  const channels = normalizeOutreachChannels(slots.schedule.channels, slots);
  return {
    ...slots,
    email: { ...slots.email, email_designer: { ...email_designer, steps } },
    schedule: { ...slots.schedule, channels },
  };
}

export const buildDefaultOutreachForm = (): OutreachForm => ({
  name: '',
  avatar_url: DEFAULT_OUTREACH_AVATAR_ID,
  description: '',
  prompt_slots: buildDefaultOutreachPromptSlots(),
});

export const agentToOutreachForm = (agent: OutreachAssistant): OutreachForm => ({
  name: agent.name,
  avatar_url: resolveOutreachAvatarId(agent),
  description: agent.description ?? '',
  prompt_slots: normalizePromptSlots(agent.prompt_slots),
});

/** The form as it is saved, without the template lists of older assistants, which the sequence replaces. */
export function prepareOutreachFormForPersist({
  name,
  avatar_url,
  description,
  prompt_slots,
}: OutreachForm): OutreachForm {
  const slots = normalizePromptSlots(prompt_slots);
  const { first_email_templates: _first, follow_up_email_templates: _others, ...email } = slots.email;
  return { name: name.trim(), avatar_url, description, prompt_slots: { ...slots, email } };
}

export const outreachFormToCreateRequest = (form: OutreachForm): AgentCreateRequest<OutreachPromptSlots> => ({
  agent_type: OUTREACH_AGENT,
  ...prepareOutreachFormForPersist(form),
});
