import { onceFor } from '@/platform/once-for';
import { trimmedText } from '@/platform/read-value';
import { isRecord } from '@/platform/is-record';

const EMAIL_STATUSES = ['valid', 'invalid', 'unknown'] as const;
export type EmailStatus = (typeof EMAIL_STATUSES)[number];

/** A contact of a company, normalized for screens. Channels can be "-" for none: read them with `channelText`. */
export interface ProspectKeyContact {
  name: string;
  title: string;
  /** Empty if unknown. */
  email: string;
  email_status: EmailStatus;
  linkedin?: string | undefined;
  contact_uid?: string | undefined;
  twitter?: string | undefined;
  /** The address exists but must be unlocked with points. */
  email_locked: boolean;
  /** False: no address is available. */
  has_email?: boolean | undefined;
  person_id?: string | undefined;
  unlockable?: boolean | undefined;
  email_verified_at?: string | undefined;
  phone?: string | undefined;
  /** As formatted by the source; shown instead of `phone`. */
  phone_raw?: string | undefined;
  phone_source?: string | undefined;
  phone_revealed_at?: string | undefined;
  /** Any text here means a confirmed account. */
  whatsapp?: string | undefined;
  whatsapp_status?: string | undefined;
  whatsapp_checked_at?: string | undefined;
}

/** Identifies a contact within its company across reloads. Not always unique: some have only a name. */
export const keyOfContact = ({ contact_uid, person_id, name }: ProspectKeyContact): string =>
  contact_uid ?? person_id ?? name;

const flagOf = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined);

/** A contact without a name is called by the address. */
const addressAsName = (email: string): string => (email.includes('@') ? email : '');

/** Returns the name as stored, for requests that identify a contact. */
export const storedName = ({ name, email = '' }: { name: string; email?: string | undefined }): string =>
  name === addressAsName(email) ? '' : name;

/** Returns null for a contact with neither name nor address. */
export function normalizeCompanyKeyContact(raw: unknown): ProspectKeyContact | null {
  if (!isRecord(raw)) return null;
  const email = trimmedText(raw['email']);
  const name = trimmedText(raw['name']) || trimmedText(raw['full_name']) || addressAsName(email);
  if (!name) return null;
  const optional = (field: string) => trimmedText(raw[field]) || undefined;
  return {
    name,
    title: trimmedText(raw['title']) || trimmedText(raw['role']) || '未找到职位信息',
    email,
    email_status: EMAIL_STATUSES.find((status) => status === raw['email_status']) ?? 'unknown',
    linkedin: optional('linkedin'),
    contact_uid: optional('contact_uid'),
    twitter: optional('twitter'),
    email_locked: raw['email_locked'] === true,
    has_email: flagOf(raw['has_email']),
    person_id: optional('person_id'),
    unlockable: flagOf(raw['unlockable']),
    email_verified_at: optional('email_verified_at'),
    phone: optional('phone'),
    phone_raw: optional('phone_raw'),
    phone_source: optional('phone_source'),
    phone_revealed_at: optional('phone_revealed_at'),
    whatsapp: optional('whatsapp'),
    whatsapp_status: optional('whatsapp_status'),
    whatsapp_checked_at: optional('whatsapp_checked_at'),
  };
}

const contactsOf = onceFor((raw: readonly unknown[]): ProspectKeyContact[] =>
  raw.map(normalizeCompanyKeyContact).filter((contact) => contact !== null),
);

/** Returns the contacts of a company from its `key_contact`. The same list returns the same array. */
export const normalizeCompanyKeyContactList = (raw: unknown): ProspectKeyContact[] =>
  Array.isArray(raw) ? contactsOf(raw) : [];
