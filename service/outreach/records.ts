/** A mail of a plan. Its first three states are those of a step that is still to come. */
export interface StoredStep {
  id: number;
  /** Unique within the plan. */
  step_key: string;
  sequence_no: number;
  status: 'PENDING' | 'AWAITING_APPROVAL' | 'COMPLETED' | 'FAILED' | 'SKIPPED' | 'CANCELLED';
  /** The user, or full automation, lets it go out; without this a pending step waits for the one before it. */
  is_approved: boolean;
  /** Nobody but the automation has approved it: without that it waits again. */
  is_released?: boolean;
  scheduled_at: string;
  executed_at: string | null;
  /** Since when it is to go out without regard to work hours. */
  send_now_since: string | null;
  contact_id: string;
  contact_name: string;
  contact_title: string;
  contact_email: string;
  subject: string;
  /** HTML. */
  full_text: string;
  rationale: string;
  /** The next attempt fails as well. */
  fails_again?: boolean;
}

export interface StoredPlan {
  /** "plan" and "exit" await a confirmation of the whole. */
  kind: 'plan' | 'step' | 'exit';
  /** None while the assistant still writes. */
  steps: StoredStep[];
  created_at: string;
  updated_at: string;
}

/** What the user wants to be different about a company's plan. */
export type PlanChange = { kind: 'move'; days: number } | { kind: 'drop' } | { kind: 'write'; wish: string };
export interface PlanRevision {
  mission: string;
  change: PlanChange;
}

/** A company in an assistant's pool, and what becomes of it there: one mission. */
export interface PoolMember {
  id: number;
  agent_id: number;
  company_basic_id: number;
  enrolled_at: string;
  /** When the assistant began to work on it; null for one that is only proposed, or was never started. */
  started_at: string | null;
  paused_at: string | null;
  /** Its mails could not go out when that was last looked at. */
  was_held?: boolean;
  /** The member stays on record after the company has left the pool. */
  left: { at: string; as: 'awaiting_human' | 'exited' | 'connected' } | null;
  plan: StoredPlan | null;
  /** Replies up to this time have been brought before the user. */
  told_until: string;
  /** The user knows that the last mail is out. */
  is_concluded: boolean;
}

/** What an assistant proposes; it stays open until the user has decided on each company. */
export interface StoredReview {
  id: number;
  agent_id: number;
  kind: 'outreach_pool_fill' | 'outreach_complete' | 'outreach_reject';
  title: string;
  created_at: string;
  /** Those that are still to be decided on. */
  companies: { company_basic_id: number; reason: string; score: number }[];
  summary: string;
  suggestion: string;
  message_excerpt?: string;
  plan_failure?: boolean;
}

export interface MailReply {
  event_id: number;
  /** May lie ahead: it is told only from then on. */
  at: string;
  text: string;
  /** As the customer's mail program wrote it; without it there is only text. */
  html?: string;
  /** The client gets the beginning alone. */
  is_long?: boolean;
  is_auto_reply: boolean;
  /** By the owner of the assistant: it is new to him whoever else has seen it. */
  is_read: boolean;
  /** Administrators who have looked at it. */
  seen_by?: string[];
  insight?: { intent_label: string; summary: string; requirements: string[]; next_suggestion: string };
}

/** A mail that went out, or should have. All counts of outreach are taken from the one list of these. */
export interface SentMail {
  id: number;
  step_id: number;
  member_id: number;
  agent_id: number;
  company_basic_id: number;
  email_account_id: number | null;
  sender_email: string;
  sequence_no: number;
  contact_id: string;
  contact_name: string;
  contact_title: string;
  contact_email: string;
  subject: string;
  /** What the assistant wanted with it. */
  strategy: string;
  body_html: string;
  sent_at: string;
  /** Why it could not be sent. */
  failure_reason: string | null;
  bounced_at: string | null;
  bounce_reason: string | null;
  /** These may lie ahead too. */
  opened_at: string[];
  replies: MailReply[];
  /** From the time before replies came as a list. */
  is_old_form?: boolean;
}
