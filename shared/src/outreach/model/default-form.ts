import { deepPatch } from '@/agents/model/deep-patch';
import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import { resolveOutreachAvatarId } from '../avatar-of-assistant';
import type { OutreachAssistant } from './assistant';
import { buildDefaultOutreachEmailSteps } from './email-sequence';
import type {
  OutreachForm,
  OutreachPromptSlots,
  OutreachScheduleSettings,
  StoredOutreachPromptSlots,
} from './form';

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
    timezone: 'Asia/Shanghai',
    workdays: [1, 2, 3, 4, 5],
    work_hours: '09:00-17:00',
    execution_mode: 'semi_auto',
    pool_capacity: 50,
    linkedin_account_id: null,
    email_account_id: null,
    channels: ['email'],
  },
  copy_policy: { talking_hooks: [], send_preferences: [], send_prohibitions: [] },
});

/** Completes what an assistant holds. An empty list, an empty text and a null stay: they are the user's. */
export const mergeOutreachPromptSlots = (
  slots: StoredOutreachPromptSlots | null | undefined,
): OutreachPromptSlots => deepPatch(buildDefaultOutreachPromptSlots(), slots ?? {});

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
  prompt_slots: mergeOutreachPromptSlots(agent.prompt_slots),
});

export const buildDefaultOutreachScheduleSettings = (): OutreachScheduleSettings => ({
  enabled: true,
  notify_on_complete: true,
  notification: { ...SILENT_NOTIFICATION },
});
