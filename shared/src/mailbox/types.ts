export interface EmailAccount {
  id: number | string;
  email: string;
}

/** A kind of mailbox that the service can sign in to. */
export interface EmailProviderOption {
  id: number | string;
  name: string;
}

export interface EmailFolder {
  /** In modified UTF-7; `decodeImapUtf7` makes it readable. */
  name: string;
  /** It can hold mails. */
  selectable: boolean;
}

export interface EmailMessage {
  id: number | string;
  /** Tells the mails of a folder apart. */
  uid: number | string;
  from?: string | null;
  from_email?: string | null;
  from_avatar?: { color?: string } | null;
  subject?: string | null;
  preview?: string | null;
  date?: string | null;
  is_seen?: boolean;
}

export interface EmailAttachment {
  filename?: string | null;
  content_type?: string | null;
  /** In bytes. */
  size?: number | null;
}

export interface EmailMessageDetail {
  from?: string | null;
  subject?: string | null;
  internaldate?: string | null;
  body_html?: string | null;
  body_text?: string | null;
  attachments?: EmailAttachment[] | null;
}
