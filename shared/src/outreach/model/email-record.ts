export interface OutreachEmailReply {
  event_id: number | string;
  message_id?: string;
  subject?: string;
  from_email?: string;
  preview?: string;
  body_html?: string;
  body_text?: string;
  received_at?: string;
  has_body?: boolean;
  body_truncated?: boolean;
  is_auto_reply?: boolean;
}

/** One mail that an assistant has sent, and what came of it. */
export interface OutreachEmailRecord {
  record_id: number | string;
  step_id?: number | string;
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
  status?: string;
  status_label?: string;
  day_title?: string;
  sent_at?: string;
  sent_timezone?: string;
  step_status?: string;
  failure_reason?: string | null;
  opened_count?: number;
  last_opened_at?: string | null;
  replied?: boolean;
  replied_at?: string | null;
  reply_unread?: boolean;
  is_auto_reply?: boolean;
  reply_insight?: string | null;
  bounced?: boolean;
  bounced_at?: string | null;
  bounce_reason?: string | null;
  latest_action_at?: string;
  latest_action_label?: string;
  latest_action_kind?: string;
  /** These three come with a single record. */
  body_html?: string;
  events?: { type: string; at: string; message_id?: string }[];
  replies?: OutreachEmailReply[];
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
  /** What can be filtered by. */
  agents?: { agent_id: number; agent_name: string }[];
  companies?: { company_basic_id: number; company_name: string }[];
}
