/** The person to whom a mail is addressed. */
export interface Recipient {
  contact_id: string;
  contact_name: string;
  contact_title: string;
  contact_email: string;
}
export function recipientOf({ contact_id, contact_name, contact_title, contact_email }: Recipient) {
  return { contact_id, contact_name, contact_title, contact_email };
}

/** One mail of a plan. */
export interface StoredStep extends Recipient {
  id: number;
  /** Unique within the plan. */
  step_key: string;
  sequence_no: number;
  status: 'PENDING' | 'AWAITING_APPROVAL' | 'COMPLETED' | 'FAILED' | 'CANCELLED';
  /** Approved by the user or by full automation. */
  is_approved: boolean;
  /** Approved only by full automation; reverted when that is switched off. */
  is_released?: boolean;
  scheduled_at: string;
  executed_at: string | null;
  /** Set when the mail is to be sent immediately, regardless of work hours. */
  send_now_since: string | null;
  subject: string;
  /** HTML. */
  full_text: string;
  rationale: string;
  /** For testing: the next attempt fails as well. */
  fails_again?: boolean;
}

export interface StoredPlan {
  /** "plan" and "exit" need a confirmation of the plan as a whole. */
  kind: 'plan' | 'step' | 'exit';
  /** Empty while the assistant is still writing. */
  steps: StoredStep[];
  created_at: string;
  updated_at: string;
}

/** A change to the planned mails with these keys. */
export type PlanChange = { step_keys: string[] } & (
  | { kind: 'move'; days: number }
  | { kind: 'drop' }
  | { kind: 'write'; mail: Pick<StoredStep, 'subject' | 'full_text'>; request: string; was_approved: boolean }
);
/** Changes to the planned mails of a company, requested in a chat. */
export interface PlanRevision {
  /** "mission" and the id of the company's `PoolMember`. */
  mission: string;
  changes: PlanChange[];
}

/** A company in an assistant's pool, before its outreach. */
export const newMember = (id: number, agent_id: number, company_basic_id: number, time: string) => ({
  id,
  agent_id,
  company_basic_id,
  enrolled_at: time,
  /** Start of the outreach; null while the company is only proposed or not started. */
  started_at: null as string | null,
  paused_at: null as string | null,
  /** Set when the company has left the pool; the record is kept. */
  left: null as { at: string; as: 'awaiting_human' | 'exited' } | null,
  plan: null as StoredPlan | null,
  /** Replies up to this time have been reported to the user. */
  told_until: time,
  /** The end of the sequence has been reported to the user. */
  is_concluded: false,
});
export interface PoolMember extends ReturnType<typeof newMember> {
  /** Its mails could not be sent at the last check. */
  was_held?: boolean;
}

/** A proposal of the assistant, open until the user has decided on each company. */
export interface StoredReview {
  id: number;
  agent_id: number;
  kind: 'outreach_pool_fill' | 'outreach_complete' | 'outreach_reject';
  title: string;
  created_at: string;
  /** Companies without a decision. */
  companies: { company_basic_id: number; reason: string; score: number }[];
  summary: string;
  suggestion: string;
  message_excerpt?: string;
  plan_failure?: boolean;
}

export interface MailReply {
  event_id: number;
  /** May lie in the future; the reply is hidden until then. */
  at: string;
  text: string;
  /** HTML body, if the customer's mail program sent one. */
  html?: string;
  /** The client receives only the beginning. */
  is_long?: boolean;
  is_auto_reply: boolean;
  /** Read by the owner of the assistant, regardless of other users. */
  is_read: boolean;
  /** Administrators who have read it. */
  seen_by?: string[];
  insight?: { intent_label: string; summary: string; requirements: string[]; next_suggestion: string };
}

/** A mail that was sent or could not be sent. All outreach figures are computed from this list. */
export interface SentMail extends Recipient {
  id: number;
  step_id: number;
  member_id: number;
  agent_id: number;
  company_basic_id: number;
  email_account_id: number | null;
  sender_email: string;
  sequence_no: number;
  subject: string;
  /** The purpose of the mail. */
  strategy: string;
  body_html: string;
  sent_at: string;
  /** Why it could not be sent. */
  failure_reason: string | null;
  bounced_at: string | null;
  bounce_reason: string | null;
  /** Times may lie in the future. */
  opened_at: string[];
  replies: MailReply[];
  /** Uses the old response format, with a single reply instead of a list. */
  is_old_form?: boolean;
}
