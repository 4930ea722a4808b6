/** A mailbox that a user reads here. Its authorisation code is checked and never kept. */
export interface MailAccount {
  id: number;
  user_id: string;
  email: string;
  /** A mailbox as the service finds it: one whose login has run out, one without a folder for mails. */
  trouble?: 'login' | 'folders';
  bound_at: string;
}

export interface Attachment {
  filename: string;
  content_type: string;
}

export interface Mail {
  id: number;
  account_id: number;
  /** As the mail server writes it, in modified UTF-7. */
  folder: string;
  uid: number;
  /** The assistant's mail, or the answer to one, that this is. */
  outreach_id?: number;
  from: string;
  subject: string;
  body_html: string;
  body_text: string;
  date: string;
  is_seen: boolean;
  attachments: Attachment[];
}
