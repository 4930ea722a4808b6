/** One step of a plan. */
export interface OutreachPlanStep {
  /** Required for any action on the step. */
  step_key?: string;
  /** Channel and verb: "email.send_mail". */
  action?: string;
  /** "PENDING": approved, but not carried out yet. The case varies; compare it in upper case. */
  status?: string;
  scheduled_at?: string | null;
  executed_at?: string | null;
  /** Sent at once instead of at `scheduled_at`. */
  send_immediately?: boolean;
  sequence_no?: number;
  contact_id?: string | null;
  contact_name?: string | null;
  contact_title?: string | null;
  contact_email?: string | null;
  subject?: string | null;
  /** May hold HTML. */
  full_text?: string | null;
  preview_text?: string | null;
  rationale?: string | null;
  /** When the previous mail to this contact was sent. */
  last_sent_at?: string | null;
  email_record_id?: number | null;
  /** "bounced", "failed", "replied", "opened" or "delivered". */
  email_status?: string | null;
  reply_unread?: boolean;
  open_count?: number;
}

/** An assistant's plan for one company; the target of approvals and "send now". */
export interface OutreachPlanCard {
  mission_id?: number | string;
  workflow_id?: string;
  agent_id?: number;
  company_basic_id?: number;
  /** "plan" or "exit": the whole plan awaits confirmation; otherwise individual steps do. */
  kind?: string;
  step_key?: string;
  company_name?: string;
  /** The steps shown on the card. */
  steps?: OutreachPlanStep[];
  /** The whole plan. */
  all_steps?: OutreachPlanStep[];
  /** Empty means "Asia/Shanghai". */
  timezone?: string;
  mission_status?: string;
  card_status?: string;
  /** Empty while the assistant is still planning. */
  daily_digest?: Partial<Record<'昨日' | '今日' | '策略', string>>;
  updated_at?: string;
  created_at?: string;
}
