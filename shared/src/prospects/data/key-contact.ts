import { onceFor } from '@/platform/once-for';
import { trimmedText } from '@/platform/text-of';
import { isRecord } from '@/platform/is-record';

export const EMAIL_STATUSES = ['valid', 'invalid', 'unknown'] as const;
export type EmailStatus = (typeof EMAIL_STATUSES)[number];

/** A person at a prospect as screens show it. */
export interface ProspectKeyContact {
  name: string;
  title: string;
  /** Empty when none is known. */
  email: string;
  email_status: EmailStatus;
  linkedin?: string | undefined;
  contact_uid?: string | undefined;
  twitter?: string | undefined;
  /** The address is known, and costs points. */
  email_locked: boolean;
  /** False: nobody knows an address. */
  has_email?: boolean | undefined;
  person_id?: string | undefined;
  unlockable?: boolean | undefined;
  email_verified_at?: string | undefined;
  phone?: string | undefined;
  /** Shown before `phone`. */
  phone_raw?: string | undefined;
  phone_source?: string | undefined;
  phone_revealed_at?: string | undefined;
  /** Anything in it counts as a confirmed account. */
  whatsapp?: string | undefined;
  whatsapp_status?: string | undefined;
  whatsapp_checked_at?: string | undefined;
}

/** The same person within a company after each load: an address may be found meanwhile. */
export const keyOfContact = ({ contact_uid, person_id, name }: ProspectKeyContact): string =>
  contact_uid ?? person_id ?? name;

const flagOf = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined);

/** Somebody of whom only the address was written down goes by it. */
const addressAsName = (email: string): string => (email.includes('@') ? email : '');

/** The name as it is stored, for requests that say who is meant. */
export const storedName = ({ name, email = '' }: { name: string; email?: string | undefined }): string =>
  name === addressAsName(email) ? '' : name;

/** Null for a contact with neither name nor address. */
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

const peopleOf = onceFor((raw: readonly unknown[]): ProspectKeyContact[] =>
  raw.map(normalizeCompanyKeyContact).filter((person) => person !== null),
);

/** The people of a company, read from its `key_contact`: the one way to them. The same list gives the same people. */
export const normalizeCompanyKeyContactList = (raw: unknown): ProspectKeyContact[] =>
  Array.isArray(raw) ? peopleOf(raw) : [];
