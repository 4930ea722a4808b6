/** A mailbox that a user reads in the client. Its authorisation code is checked but not stored. */
export interface MailAccount {
  id: number;
  user_id: string;
  email: string;
  /** Simulated problem: an expired login, or no selectable folder. */
  trouble?: 'login' | 'folders';
  bound_at: string;
  /** Connected in an assistant: it holds only the outreach, no sample mails. */
  is_for_outreach?: boolean;
}

export interface Attachment {
  filename: string;
  content_type: string;
}

export interface Mail {
  id: number;
  account_id: number;
  /** As the mail server encodes it, in modified UTF-7. */
  folder: string;
  uid: number;
  /** Id of the outreach mail or reply that this is a copy of. */
  outreach_id?: number;
  from: string;
  subject: string;
  body_html: string;
  body_text: string;
  date: string;
  is_seen: boolean;
  attachments: Attachment[];
}
