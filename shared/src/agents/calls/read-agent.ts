import { flag, listOf, number, record, text, withoutNulls } from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import type { AgentIcp, AgentPromptSlots, AgentRecord, AgentType, AudienceCard } from '../model/record';

type Fields = Record<string, unknown>;

const SECTIONS: Record<string, (section: unknown) => unknown> = {
  icp: withoutNulls(
    record<AgentIcp>({
      countries: text,
      company_types: listOf(text),
      headcount_ranges: listOf(text),
      purchased_products: text,
      extra_description: text,
    }),
  ),
  seller: withoutNulls(
    record<NonNullable<AgentPromptSlots['seller']>>({
      company_name: text,
      main_products: text,
      selling_points: text,
    }),
  ),
};

/** The configuration stands in sections. Inside them null can be a choice; a section that is none was never filled in. */
const slots = (value: unknown): Fields | null =>
  isRecord(value)
    ? Object.fromEntries(
        Object.entries(value)
          .filter(([, section]) => isRecord(section))
          .map(([name, section]) => [name, SECTIONS[name]?.(section) ?? section]),
      )
    : null;

const fields = withoutNulls(
  record<AgentRecord>(
    {
      id: number,
      name: text,
      user_id: text,
      organization_id: number,
      agent_type: (value) => text(value) as AgentType | null,
      avatar_url: text,
      description: text,
      prompt_slots: slots,
      schedule_enabled: flag,
      schedule_cron: text,
      schedule_chat_id: number,
      audience_card: withoutNulls(
        record<AudienceCard>({
          is_running: flag,
          customer_count: number,
          today_new_count: number,
          latest_run_at: text,
          running_target_count: number,
          running_found_count: number,
          primary_chat_id: number,
        }),
      ),
      has_pending_approval: flag,
      can_change_email_account: flag,
      outreach_pool: withoutNulls(record<{ total?: number }>({ total: number })),
      created_at: text,
      updated_at: text,
    },
    'id',
  ),
);

/** An agent goes on working, and costing points, without a name: it has its row all the same. */
export const readAgentRecord = (value: unknown): AgentRecord | null => {
  const agent = fields(value);
  return agent && { ...agent, name: agent.name ?? '' };
};
export const readAgentRecords = listOf(readAgentRecord);
