export const INBOX = 'INBOX';
export const SENT = '&XfJT0ZAB-';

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

export const newMail = (id: number, account_id: number, date: string) => ({
  id,
  account_id,
  /** As the mail server encodes it, in modified UTF-7. */
  folder: INBOX,
  uid: 0,
  from: '',
  subject: '',
  body_html: '',
  body_text: '',
  date,
  is_seen: false,
  attachments: [] as Attachment[],
});
export interface Mail extends ReturnType<typeof newMail> {
  /** Id of the outreach mail or reply that this is a copy of. */
  outreach_id?: number;
}
