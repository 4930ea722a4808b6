/** A mailbox that assistants send from. */
export interface OutreachEmailAccount {
  id: number;
  email_address?: string;
  imap_user?: string;
  /** Only "OK" mailboxes can send. The service may add values. */
  status?: 'OK' | 'PENDING' | 'CREDENTIALS' | 'ERROR' | 'DISCONNECTED' | (string & {});
  imap_host?: string;
  imap_port?: number | string;
  smtp_host?: string;
  smtp_port?: number | string;
  last_error?: string | null;
}
export interface OutreachLinkedInAccount {
  id: number;
  status?: string;
  display_name?: string | null;
  linkedin_public_id?: string | null;
  bound_agent?: { name?: string } | null;
}
