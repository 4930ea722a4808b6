/** One planned action of a plan. Compare its status in capitals. */
export interface OutreachPlanStep {
  /** Without it nothing can be done with the step. */
  step_key?: string;
  /** Channel and verb: "email.send_mail". */
  action?: string;
  status?: string;
  scheduled_at?: string | null;
  executed_at?: string | null;
  /** The user wants it to go out at once. */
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
  /** When this contact was last written to before this step. */
  last_sent_at?: string | null;
  email_record_id?: number | null;
  /** "bounced", "failed", "replied", "opened" or "delivered". */
  email_status?: string | null;
  reply_unread?: boolean;
  open_count?: number;
}

/** What an assistant plans for one company; approvals and "send now" act on it. */
export interface OutreachPlanCard {
  mission_id?: number | string;
  workflow_id?: string;
  agent_id?: number;
  company_basic_id?: number;
  /** "plan" or "exit": the whole awaits confirmation; anything else: single steps do. */
  kind?: string;
  step_key?: string;
  company_name?: string;
  /** Those that stand on the card. */
  steps?: OutreachPlanStep[];
  /** The whole plan. */
  all_steps?: OutreachPlanStep[];
  /** Empty means "Asia/Shanghai". */
  timezone?: string | null;
  mission_status?: string | null;
  card_status?: string | null;
  /** Empty while the assistant still plans. */
  daily_digest?: Partial<Record<'昨日' | '今日' | '策略', string>> | null;
  updated_at?: string;
  created_at?: string;
}
