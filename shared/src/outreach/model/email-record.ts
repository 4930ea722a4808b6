export interface OutreachEmailReply {
  event_id: number | null;
  message_id?: string | null;
  subject?: string;
  from_email?: string;
  preview?: string;
  body_html?: string;
  body_text?: string;
  received_at?: string | null;
  has_body?: boolean;
  body_truncated?: boolean;
  is_auto_reply?: boolean;
}

/** The service's analysis of a reply. */
export interface EmailReplyInsight {
  intent_label?: string;
  summary?: string;
  requirements?: string[];
  next_suggestion?: string;
}

export interface EmailRecordOpenEvent {
  type: string;
  at: string;
  message_id?: string;
}

/** One mail sent by an assistant, with its opens, replies and bounces. */
export interface OutreachEmailRecord {
  record_id: number;
  step_id?: number;
  agent_id: number;
  agent_name?: string;
  company_basic_id: number;
  company_name?: string;
  country_name?: string;
  contact_name?: string;
  contact_title?: string;
  contact_email?: string;
  sender_email?: string;
  sequence_no?: number;
  subject?: string;
  /** What became of the mail, for example "opened" or "bounced". */
  status?: string;
  status_label?: string;
  day_title?: string;
  summary?: string;
  sent_at?: string;
  /** In the customer's time zone. */
  sent_at_local?: string;
  sent_local_date?: string;
  sent_timezone?: string;
  /** The status of the plan's step that sent the mail; "FAILED" if it could not be sent. */
  step_status?: string;
  failure_reason?: string;
  opened_count?: number;
  last_opened_at?: string;
  replied?: boolean;
  replied_at?: string;
  reply_unread?: boolean;
  reply_event_id?: number;
  reply_preview?: string;
  is_auto_reply?: boolean;
  reply_insight?: EmailReplyInsight;
  bounced?: boolean;
  bounced_at?: string;
  bounce_reason?: string;
  latest_action_at?: string;
  latest_action_label?: string;
  latest_action_kind?: string;
  latest_action_local_date?: string;
  /** The next three are missing in lists; only the request for a single record returns them. */
  body_html?: string;
  events?: EmailRecordOpenEvent[];
  replies?: OutreachEmailReply[];
  /** The reply of older records, which have no `replies`. */
  reply_message_id?: string;
  reply_subject?: string;
  reply_from_email?: string;
  reply_body_html?: string;
  reply_body_text?: string;
  reply_received_at?: string;
  reply_has_body?: boolean;
  reply_body_truncated?: boolean;
}

export interface OutreachEmailRecordsPage {
  items: OutreachEmailRecord[];
  total: number;
  summary?: {
    sent: number;
    delivery_rate: number;
    open_rate: number;
    reply_rate: number;
    bounce_rate: number;
  };
  period?: { selector_label?: string };
  status_counts?: Partial<Record<string, number>>;
  unread_reply_count?: number;
  /** Options of the filters. */
  agents: { agent_id: number; agent_name: string }[];
  companies: { company_basic_id: number; company_name: string }[];
}
