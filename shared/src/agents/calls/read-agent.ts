import {
  enumText,
  flag,
  idOrText,
  listOf,
  number,
  record,
  recordWithoutNulls,
  text,
  withDefaults,
} from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import type { AgentIcp, AgentPromptSlots, AgentRecord, AudienceCard } from '../model/record';

interface OutreachSchedule {
  timezone: string;
  work_hours: string;
  workdays: number[];
  execution_mode: string;
  email_account_id: number;
  linkedin_account_id: number;
  channels: string[];
}
interface OutreachEmail {
  signature: string;
  email_designer: { authoring_mode: string; steps: EmailStep[] };
}
/** The texts of a mail in the sequence. */
interface EmailStep {
  source_template?: string | null;
  content_points?: string[] | null;
  constraints?: string[] | null;
  notes?: string | null;
}

const SECTIONS: Record<string, (section: unknown) => unknown> = {
  icp: recordWithoutNulls<AgentIcp>({
    countries: text,
    company_types: listOf(text),
    headcount_ranges: listOf(text),
    purchased_products: text,
    extra_description: text,
  }),
  seller: recordWithoutNulls<NonNullable<AgentPromptSlots['seller']>>({
    company_name: text,
    main_products: text,
    selling_points: text,
  }),
  contact_policy: recordWithoutNulls<NonNullable<AgentPromptSlots['contact_policy']>>({
    enabled: flag,
    accepted_channels: listOf(text),
    target_titles: listOf(text),
    allow_generic_email: flag,
    email_verification: text,
  }),
  priority: recordWithoutNulls<NonNullable<AgentPromptSlots['priority']>>({ p1: text, p2: text, p3: text }),
  run: recordWithoutNulls<NonNullable<AgentPromptSlots['run']>>({ target_lead_count: number }),
  email_style: recordWithoutNulls<NonNullable<AgentPromptSlots['email_style']>>({
    enabled: flag,
    outreach_target: text,
    tone_notes: text,
    language: text,
    max_words: idOrText,
  }),
  // Outreach sections, where null can be a valid choice.
  schedule: record<OutreachSchedule>({
    timezone: text,
    work_hours: text,
    workdays: listOf(number),
    execution_mode: text,
    email_account_id: number,
    linkedin_account_id: number,
    channels: listOf(text),
  }),
  email: record<OutreachEmail>({
    signature: text,
    email_designer: record<OutreachEmail['email_designer']>({
      authoring_mode: text,
      steps: listOf(
        record<EmailStep>({
          source_template: text,
          content_points: listOf(text),
          constraints: listOf(text),
          notes: text,
        }),
      ),
    }),
  }),
  autofill_meta: recordWithoutNulls<NonNullable<AgentPromptSlots['autofill_meta']>>({ source_url: text }),
};

/** Reads the sections of an agent's configuration and skips invalid ones. */
export const readSlots = (value: unknown): Record<string, unknown> | null =>
  isRecord(value)
    ? Object.fromEntries(
        Object.entries(value)
          .filter(([, section]) => isRecord(section))
          .map(([name, section]) => [name, SECTIONS[name]?.(section) ?? section]),
      )
    : null;

/** An agent without a name may still run and cost points, so it must stay in the list. */
export const readAgentRecord = withDefaults(
  recordWithoutNulls<AgentRecord>(
    {
      id: number,
      name: text,
      user_id: text,
      organization_id: number,
      agent_type: enumText,
      avatar_url: text,
      description: text,
      prompt_slots: readSlots,
      schedule_enabled: flag,
      schedule_cron: text,
      schedule_chat_id: number,
      audience_card: recordWithoutNulls<AudienceCard>({
        is_running: flag,
        customer_count: number,
        today_new_count: number,
        latest_run_at: text,
        running_target_count: number,
        running_found_count: number,
        primary_chat_id: number,
      }),
      has_pending_approval: flag,
      can_change_email_account: flag,
      outreach_pool: recordWithoutNulls<{ total?: number }>({ total: number }),
      created_at: text,
      updated_at: text,
    },
    { required: ['id'] },
  ),
  { name: '' },
);

export const readAgentRecords = listOf(readAgentRecord);
