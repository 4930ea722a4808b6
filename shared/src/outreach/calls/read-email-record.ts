import {
  flag,
  listOf,
  number,
  record,
  recordWithoutNulls,
  text,
  withDefaults,
} from '@/core/http/read-record';
import type {
  EmailRecordOpenEvent,
  EmailReplyInsight,
  OutreachEmailRecord,
  OutreachEmailRecordsPage,
  OutreachEmailReply,
} from '../model/email-record';

/** Reads a sent mail with its replies. Invalid records are dropped without failing the list. */
export const readEmailRecord = recordWithoutNulls<OutreachEmailRecord>(
  {
    record_id: number,
    step_id: number,
    agent_id: number,
    agent_name: text,
    company_basic_id: number,
    company_name: text,
    country_name: text,
    contact_name: text,
    contact_title: text,
    contact_email: text,
    sender_email: text,
    sequence_no: number,
    subject: text,
    status: text,
    status_label: text,
    day_title: text,
    summary: text,
    sent_at: text,
    sent_at_local: text,
    sent_local_date: text,
    sent_timezone: text,
    step_status: text,
    failure_reason: text,
    opened_count: number,
    last_opened_at: text,
    replied: flag,
    replied_at: text,
    reply_unread: flag,
    reply_event_id: number,
    reply_preview: text,
    is_auto_reply: flag,
    reply_insight: recordWithoutNulls<EmailReplyInsight>({
      intent_label: text,
      summary: text,
      requirements: listOf(text),
      next_suggestion: text,
    }),
    bounced: flag,
    bounced_at: text,
    bounce_reason: text,
    latest_action_at: text,
    latest_action_label: text,
    latest_action_kind: text,
    latest_action_local_date: text,
    body_html: text,
    events: listOf(
      recordWithoutNulls<EmailRecordOpenEvent>(
        { type: text, at: text, message_id: text },
        { required: ['type', 'at'] },
      ),
    ),
    replies: listOf(
      recordWithoutNulls<OutreachEmailReply>({
        event_id: number,
        message_id: text,
        subject: text,
        from_email: text,
        preview: text,
        body_html: text,
        body_text: text,
        received_at: text,
        has_body: flag,
        body_truncated: flag,
        is_auto_reply: flag,
      }),
    ),
    reply_message_id: text,
    reply_subject: text,
    reply_from_email: text,
    reply_body_html: text,
    reply_body_text: text,
    reply_received_at: text,
    reply_has_body: flag,
    reply_body_truncated: flag,
  },
  { required: ['record_id'] },
);
const records = listOf(readEmailRecord);
const agents = listOf(
  withDefaults(
    record<{ agent_id: number; agent_name: string }>(
      { agent_id: number, agent_name: text },
      { required: ['agent_id'] },
    ),
    { agent_name: '' },
  ),
);
const companies = listOf(
  record<{ company_basic_id: number; company_name: string }>(
    { company_basic_id: number, company_name: text },
    { required: ['company_basic_id', 'company_name'] },
  ),
);

export function readEmailRecordsPage(page: OutreachEmailRecordsPage): OutreachEmailRecordsPage | undefined {
  const items = records(page.items);
  return items
    ? { ...page, items, agents: agents(page.agents) ?? [], companies: companies(page.companies) ?? [] }
    : undefined;
}
