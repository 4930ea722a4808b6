export interface EmailAccount {
  id: number | string;
  email: string;
}

/** A mail provider that the service supports. */
export interface EmailProviderOption {
  id: number | string;
  name: string;
}

export interface EmailFolder {
  /** In modified UTF-7; see `decodeImapUtf7`. */
  name: string;
  /** Whether the folder can contain mails. */
  selectable: boolean;
}

export interface EmailMessage {
  id: number | string;
  /** Unique within the folder. */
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
