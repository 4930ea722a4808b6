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
  hint?: string;
}
export interface OutreachOverviewCompanyFit {
  summary?: string;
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
  intro?: string;
  /** The most important first. */
  contacts?: OverviewContact[];
  discarded?: DiscardedOverviewContact[];
  /** Shown if nobody was discarded. */
  discarded_note?: string;
}

/** One planned or executed action, or a customer's reply. */
export interface OutreachOverviewAction {
  /** Actions are grouped by this day. */
  day_date?: string;
  day_number?: number;
  day_title?: string;
  is_past?: boolean;
  is_today?: boolean;
  /** "completed", "in_progress", "cancelled" or anything else. */
  day_status?: string;
  day_status_label?: string;
  step_key?: string;
  /** Identifies a reply, which has no `step_key`. */
  event_id?: number | string;
  workflow_id?: string;
  /** "inbound" for a customer's reply. */
  direction?: string;
  action?: string;
  channel?: string;
  channel_label?: string;
  action_label?: string;
  /** Shown instead of `action_label` beside the channel. */
  dialogue_label?: string;
  /** "planned", "awaiting_approval", "paused", "cancelled", "sending", "sent", "read", "bounced", "failed" or "responded". */
  state?: string;
  state_label?: string;
  contact_id?: string;
  contact_name?: string;
  contact_title?: string;
  contact_email?: string;
  title?: string;
  description?: string;
  time_label?: string;
  sequence_no?: number;
  subject?: string;
  /** Text or HTML. */
  full_text?: string;
  preview_text?: string;
  /** What became of the mail, one of `DELIVERY_STATES`. */
  email_status?: string;
  bounced?: boolean;
  read_at?: string;
  open_count?: number;
  reply_unread?: boolean;
  email_record_id?: number | string;
}
export interface OutreachOverviewProgress {
  summary_line?: string;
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
