import type { RawContact } from '../data/company';
import type { EmailStatus } from '../data/key-contact';

/** A person in the form. */
export interface KeyContactDraft {
  /** Names the draft while the form is open; never sent. */
  clientKey: string;
  contactUid?: string | undefined;
  name: string;
  title: string;
  email: string;
  linkedin: string;
  whatsapp: string;
  phone: string;
  /** Shown beside the fields; never sent. */
  emailStatus: EmailStatus;
  emailVerifiedAt: string;
  whatsappStatus: string;
  whatsappCheckedAt: string;
}

/**
 * The people to send: `newest` with nothing but the user's own changes in it. People found while the form was open stay, and so
 * do numbers paid for meanwhile. Nothing when the user has changed nobody.
 *
 * @param drafted what the drafts were made from
 * @param newest what is stored at the time of sending
 */
export type ContactMerge = (
  drafted: readonly RawContact[],
  drafts: readonly KeyContactDraft[],
  newest: readonly RawContact[],
) => RawContact[] | undefined;
