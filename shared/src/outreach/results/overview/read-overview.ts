import { flag, idOrText, listOf, number, record, recordWithoutNulls, text } from '@/core/http/read-record';
import type {
  DiscardedOverviewContact,
  OutreachOverviewAction,
  OutreachOverviewCompanyFit,
  OutreachOverviewEntryPoint,
  OutreachOverviewFunnel,
  OutreachOverviewKeyContacts,
  OutreachOverviewMeta,
  OutreachOverviewProgress,
  OutreachOverviewTakeover,
  OutreachProspectOverviewData,
  OverviewContact,
} from './data';

type Tag = NonNullable<OutreachOverviewCompanyFit['tags']>[number];

const person = { contact_id: text, name: text, title: text, email: text, email_status: text };

const action = recordWithoutNulls<OutreachOverviewAction>({
  day_date: text,
  day_number: number,
  day_title: text,
  is_past: flag,
  is_today: flag,
  day_status: text,
  day_status_label: text,
  step_key: text,
  event_id: idOrText,
  workflow_id: text,
  direction: text,
  action: text,
  channel: text,
  channel_label: text,
  action_label: text,
  dialogue_label: text,
  state: text,
  state_label: text,
  contact_id: text,
  contact_name: text,
  contact_title: text,
  contact_email: text,
  title: text,
  description: text,
  time_label: text,
  sequence_no: number,
  subject: text,
  full_text: text,
  preview_text: text,
  email_status: text,
  bounced: flag,
  read_at: text,
  open_count: number,
  reply_unread: flag,
  email_record_id: idOrText,
});

/** Parses a company's overview. Invalid entries of lists are dropped; the rest stays. */
export const readOverview = record<OutreachProspectOverviewData>({
  meta: record<OutreachOverviewMeta>({
    country_name: text,
    location: text,
    local_time_label: text,
    is_night: flag,
    industry: text,
    employees: text,
    domain: text,
  }),
  funnel: recordWithoutNulls<OutreachOverviewFunnel>(
    {
      sent: number,
      opened: number,
      replied: number,
      open_rate: number,
      reply_rate: number,
      todos: recordWithoutNulls<NonNullable<OutreachOverviewFunnel['todos']>>({
        pending_handoff: number,
        paused: number,
        bounced: number,
      }),
      hint: text,
    },
    { required: ['sent', 'opened', 'replied', 'open_rate', 'reply_rate'] },
  ),
  takeover_card: record<OutreachOverviewTakeover>({
    title: text,
    intent_label: text,
    contact_name: text,
    contact_title: text,
    contact_email: text,
    sequence_label: text,
    received_local_label: text,
    reply_text: text,
    reply_translation: text,
    requirements: listOf(text),
    can_takeover: flag,
    email_thread_count: number,
  }),
  progress: recordWithoutNulls<OutreachOverviewProgress>({ summary_line: text, steps: listOf(action) }),
  key_contacts: recordWithoutNulls<OutreachOverviewKeyContacts>({
    intro: text,
    contacts: listOf(record<OverviewContact>({ ...person, tier: text, play: text, highlight: flag })),
    discarded: listOf(record<DiscardedOverviewContact>({ ...person, reason: text })),
    discarded_note: text,
  }),
  entry_points: listOf(
    record<OutreachOverviewEntryPoint>(
      { index: idOrText, headline: text, primary: flag, when: text, body: text },
      { required: ['index'] },
    ),
  ),
  company_fit: recordWithoutNulls<OutreachOverviewCompanyFit>({
    summary: text,
    tags: listOf(recordWithoutNulls<Tag>({ label: text, tone: text }, { required: ['label'] })),
  }),
});
