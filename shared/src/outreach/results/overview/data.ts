import type { ProspectCompany } from '@/prospects/data/company';
import type { OutreachPoolMember } from '../../model/member';

/** The service's overview of the outreach to one company. */

export interface OutreachOverviewFunnel {
  sent: number;
  opened: number;
  replied: number;
  /** In percent. */
  open_rate: number;
  reply_rate: number;
  /** Tasks that need the user. */
  todos?: { pending_handoff?: number; paused?: number; bounced?: number };
  hint?: string | null;
}
export interface OutreachOverviewCompanyFit {
  summary?: string | null;
  tags?: { label: string; tone?: 'positive' | 'warning' | (string & {}) }[];
}
/** A topic for approaching the company. */
export interface OutreachOverviewEntryPoint {
  index: number | string;
  headline?: string | null;
  /** The recommended entry point. */
  primary?: boolean;
  /** When it is used. */
  when?: string | null;
  body?: string | null;
}

interface OverviewPerson {
  contact_id?: string | null;
  name?: string | null;
  title?: string | null;
  email?: string | null;
  /** "valid" for verified addresses. */
  email_status?: string | null;
}
export interface OverviewContact extends OverviewPerson {
  /** The person's importance, as a label. */
  tier?: string | null;
  /** How to approach this person. */
  play?: string | null;
  highlight?: boolean;
}
export interface DiscardedOverviewContact extends OverviewPerson {
  /** Why the person was not selected. */
  reason?: string | null;
}
export interface OutreachOverviewKeyContacts {
  intro?: string | null;
  /** The most important first. */
  contacts?: OverviewContact[];
  discarded?: DiscardedOverviewContact[];
  discarded_note?: string | null;
}

/** One planned or executed action, or a customer's reply. */
export interface OutreachOverviewAction {
  /** Actions are grouped by this day. */
  day_date?: string | null;
  day_number?: number | null;
  day_title?: string | null;
  is_past?: boolean;
  is_today?: boolean;
  /** "completed", "in_progress", "cancelled" or anything else. */
  day_status?: string | null;
  day_status_label?: string | null;
  step_key?: string | null;
  event_id?: number | string | null;
  workflow_id?: string | null;
  /** "inbound" for a customer's reply. */
  direction?: string | null;
  action?: string | null;
  channel?: string | null;
  channel_label?: string | null;
  action_label?: string | null;
  dialogue_label?: string | null;
  /** "planned", "awaiting_approval", "paused", "cancelled", "sent", "read", "bounced", "failed" or "responded". */
  state?: string | null;
  state_label?: string | null;
  contact_id?: string | null;
  contact_name?: string | null;
  contact_title?: string | null;
  contact_email?: string | null;
  title?: string | null;
  description?: string | null;
  time_label?: string | null;
  sequence_no?: number | null;
  subject?: string | null;
  /** Text or HTML. */
  full_text?: string | null;
  preview_text?: string | null;
  /** What became of the mail, one of `DELIVERY_STATES`. */
  email_status?: string | null;
  bounced?: boolean;
  read_at?: string | null;
  open_count?: number | null;
  reply_unread?: boolean;
  email_record_id?: number | string | null;
}
export interface OutreachOverviewProgress {
  summary_line?: string | null;
  steps?: OutreachOverviewAction[];
}

/** A customer's reply that the user can take over. */
export interface OutreachOverviewTakeover {
  title?: string | null;
  intent_label?: string | null;
  contact_name?: string | null;
  contact_title?: string | null;
  contact_email?: string | null;
  sequence_label?: string | null;
  received_local_label?: string | null;
  reply_text?: string | null;
  reply_translation?: string | null;
  requirements?: string[] | null;
  can_takeover?: boolean;
  email_thread_count?: number | null;
}
export interface OutreachOverviewMeta {
  country_name?: string | null;
  location?: string | null;
  local_time_label?: string | null;
  is_night?: boolean;
  industry?: string | null;
  employees?: string | null;
  domain?: string | null;
}

export interface OutreachProspectOverviewData {
  meta?: OutreachOverviewMeta | null;
  funnel?: OutreachOverviewFunnel | null;
  takeover_card?: OutreachOverviewTakeover | null;
  progress?: OutreachOverviewProgress | null;
  key_contacts?: OutreachOverviewKeyContacts | null;
  entry_points?: OutreachOverviewEntryPoint[] | null;
  company_fit?: OutreachOverviewCompanyFit | null;
}

/** A company in a pool, with its profile and overview. */
export interface OutreachPoolMemberDetail
  extends
    OutreachPoolMember,
    Pick<ProspectCompany, 'prospect_type' | 'description' | 'location' | 'phone' | 'trade_record'> {
  overview?: OutreachProspectOverviewData | null;
}
