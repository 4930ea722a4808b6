/** What the outreach to one company has come to, as the service sums it up. */

export interface OutreachOverviewFunnel {
  sent: number;
  opened: number;
  replied: number;
  /** In percent. */
  open_rate: number;
  reply_rate: number;
  /** What waits for the user. */
  todos?: { pending_handoff?: number; paused?: number; bounced?: number };
  hint?: string | null;
}
export interface OutreachOverviewCompanyFit {
  summary?: string | null;
  tags?: { label: string; tone?: 'positive' | 'warning' | (string & {}) }[];
}
/** An angle from which the company can be approached. */
export interface OutreachOverviewEntryPoint {
  index: number | string;
  headline?: string | null;
  /** The main one. */
  primary?: boolean;
  /** When it is used. */
  when?: string | null;
  body?: string | null;
}

interface OverviewPerson {
  contact_id?: string | null;
  name?: string | null;
  title?: string | null;
  email?: string | null;
  /** "valid": somebody has checked the address. */
  email_status?: string | null;
}
export interface OutreachOverviewKeyContacts {
  intro?: string | null;
  contacts?: (OverviewPerson & {
    tier?: string | null;
    /** How this person is to be approached. */
    play?: string | null;
    highlight?: boolean;
  })[];
  /** Those that were left out, and why. */
  discarded?: (OverviewPerson & { reason?: string | null })[];
  discarded_note?: string | null;
}
