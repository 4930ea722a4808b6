import {
  anything,
  flag,
  idOrText,
  listOf,
  number,
  record,
  recordWithoutNulls,
  text,
  withDefaults,
  type Reader,
} from '@/core/http/read-record';
import { isRecord } from '@/platform/is-record';
import { numberOrZero } from '@/platform/read-value';
import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import type { OutreachAgentReview, PoolFillCandidate } from '../model/review';
import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../model/workbench';

/** Readers for the board's companies. Invalid records are dropped without failing the board. */

const steps = listOf(
  record<OutreachPlanStep>({
    step_key: text,
    action: text,
    status: text,
    scheduled_at: text,
    executed_at: text,
    send_immediately: flag,
    sequence_no: number,
    contact_id: text,
    contact_name: text,
    contact_title: text,
    contact_email: text,
    subject: text,
    full_text: text,
    preview_text: text,
    rationale: text,
    last_sent_at: text,
    email_record_id: number,
    email_status: text,
    reply_unread: flag,
    open_count: number,
  }),
);

const texts: Reader<Record<string, string>> = (value) =>
  isRecord(value)
    ? Object.fromEntries(
        Object.entries(value).flatMap(([name, field]) => {
          const fieldText = text(field);
          return fieldText === null ? [] : [[name, fieldText]];
        }),
      )
    : null;

const plan = recordWithoutNulls<OutreachPlanCard>({
  mission_id: idOrText,
  workflow_id: text,
  agent_id: number,
  company_basic_id: number,
  kind: text,
  step_key: text,
  company_name: text,
  steps,
  all_steps: steps,
  timezone: text,
  mission_status: text,
  card_status: text,
  daily_digest: texts,
  updated_at: text,
  created_at: text,
});

const review = recordWithoutNulls<OutreachAgentReview>(
  {
    id: idOrText,
    kind: text,
    title: text,
    created_at: text,
    payload: recordWithoutNulls<NonNullable<OutreachAgentReview['payload']>>({
      companies: listOf(
        recordWithoutNulls<PoolFillCandidate>(
          { company_basic_id: number, reason: text, score: number, enroll_error: text, plan },
          { required: ['company_basic_id'] },
        ),
      ),
      summary: text,
      suggestion: text,
      message_excerpt: text,
      plan_failure: flag,
    }),
  },
  { required: ['id'] },
);

const memberFields = recordWithoutNulls<OutreachPoolMember>(
  {
    company_basic_id: number,
    agent_id: number,
    display_name: text,
    domain: text,
    website_url: text,
    country_code: text,
    industry: text,
    employees: text,
    // Contacts are validated one by one where they are displayed.
    key_contact: anything as Reader<NonNullable<OutreachPoolMember['key_contact']>>,
    email_addresses: listOf(text),
    in_pool: flag,
    pool_status: text,
    pool_status_label: text,
    has_pending_review: flag,
    pending_review_count: number,
    reviews: listOf(review),
    plan,
    enrolled_at: text,
    last_sent_at: text,
  },
  { required: ['company_basic_id'] },
);
/** Sets the assistant's id on a company, and both ids on its plan, which is also used without the company. */
export const withAgentId = (member: OutreachPoolMember, agent_id: number): OutreachPoolMember => {
  const { company_basic_id, plan: card } = member;
  return { ...member, agent_id, ...(card && { plan: { agent_id, company_basic_id, ...card } }) };
};
/** The assistant's id is either on the company or in its `agent` record. */
export const readMember: Reader<OutreachPoolMember> = (value) => {
  const member = memberFields(value);
  if (!member) return null;
  const { agent } = value as { agent?: unknown };
  const agent_id = member.agent_id ?? (isRecord(agent) ? number(agent['agent_id']) : null);
  return agent_id === null ? member : withAgentId(member, agent_id);
};
const members = listOf(readMember);
/** Reads companies; one that is listed twice in the same pool is shown once. */
export function readMembers(value: unknown): OutreachPoolMember[] | null {
  const found = members(value);
  if (!found) return null;
  const byKey = new Map(found.map((member) => [`${member.agent_id}:${member.company_basic_id}`, member]));
  return [...byKey.values()];
}

export const readWorkbenchAgents = listOf(
  withDefaults(
    recordWithoutNulls<OutreachWorkbenchAgent>(
      {
        agent_id: number,
        agent_name: text,
        agent_avatar_url: text,
        enabled: flag,
        pending_approval: number,
        total: number,
        matched_total: number,
        has_mailbox: flag,
        planning_active: flag,
        target_profile_description: text,
      },
      { required: ['agent_id'] },
    ),
    { agent_name: '', pending_approval: 0, total: 0 },
  ),
);

const counts: Reader<Record<string, number>> = (value) =>
  isRecord(value)
    ? Object.fromEntries(Object.entries(value).map(([name, count]) => [name, numberOrZero(count)]))
    : null;

/** The counts in a board response. */
export const readWorkbenchCounts = withDefaults(
  recordWithoutNulls<Omit<OutreachWorkbenchPage, 'agents' | 'items'>>({
    total: number,
    status_counts: counts,
    selectable_total: number,
    prospect_total: number,
    points_hold_steps: number,
    points_balance: number,
    unread_reply_count: number,
    has_more: flag,
  }),
  { total: 0 },
);
