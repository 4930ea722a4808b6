import type { ProspectCompany, RawContact } from '../data/company';
import { channelText } from '../rules/contact-badges';
import { resolveCompanyWebsiteDisplay } from '../rules/display';

/** Texts, named as in the company's record. */
export const PLAIN_FIELDS = [
  'prospect_type',
  'country_code',
  'employees',
  'industry',
  'location',
  'phone',
  'facebook',
  'linkedin',
  'instagram',
  'whatsapp',
] as const;
/** Lists, which the form shows as one text each. */
export const LIST_FIELDS = ['email_addresses', 'key_words'] as const;
export type CompanyField =
  | (typeof PLAIN_FIELDS)[number]
  | (typeof LIST_FIELDS)[number]
  | 'display_name'
  | 'website';
/** Form values of a company. */
export type CompanyEditDraft = Readonly<Record<CompanyField, string>>;

export const CONTACT_FIELDS = ['name', 'title', 'email', 'linkedin', 'whatsapp', 'phone'] as const;
export type ContactField = (typeof CONTACT_FIELDS)[number];
/** Form values of a contact. */
export interface KeyContactDraft extends Readonly<Record<ContactField, string>> {
  /** Identifies the draft while the form is open; never sent. */
  clientKey: string;
  contactUid?: string | undefined;
  /** Shown below the fields; never sent. */
  emailStatus: string;
  emailVerifiedAt: string;
  whatsappStatus: string;
  whatsappCheckedAt: string;
}

export interface CompanyDrafts {
  company: CompanyEditDraft;
  contacts: readonly KeyContactDraft[];
}

export const parseListInput = (typed: string): string[] =>
  typed
    .split(/[,，、;；\n]/)
    .map((entry) => entry.trim())
    .filter(Boolean);

const listText = (entries: readonly string[] | null | undefined) =>
  (entries ?? []).filter(channelText).join(', ');

/** Placeholder values such as "-" and "unreachable" become empty fields. */
const companyEditDraftFromCompany = (company: ProspectCompany): CompanyEditDraft => ({
  ...(Object.fromEntries(PLAIN_FIELDS.map((name) => [name, channelText(company[name])])) as Record<
    (typeof PLAIN_FIELDS)[number],
    string
  >),
  display_name: company.display_name?.trim() ?? '',
  website: channelText(resolveCompanyWebsiteDisplay(company.website_url, company.domain).label),
  email_addresses: listText(company.email_addresses),
  key_words: listText(company.key_words),
});

/** Returns the stored value of a field; name and title have alternative fields. */
export const storedText = (contact: RawContact, field: ContactField): string => {
  const other = field === 'name' ? contact.full_name : field === 'title' ? contact.role : undefined;
  return (contact[field]?.trim() || other?.trim()) ?? '';
};

export function keyContactDraftFromContact(contact: RawContact, position: number): KeyContactDraft {
  const texts = CONTACT_FIELDS.map((field) => [field, channelText(storedText(contact, field))]);
  return {
    ...(Object.fromEntries(texts) as Record<ContactField, string>),
    clientKey: contact.contact_uid || `existing-${position}`,
    contactUid: contact.contact_uid?.trim() || undefined,
    emailStatus: contact.email_status ?? 'unknown',
    emailVerifiedAt: contact.email_verified_at?.trim() ?? '',
    whatsappStatus: contact.whatsapp_status?.trim() ?? '',
    whatsappCheckedAt: contact.whatsapp_checked_at?.trim() ?? '',
  };
}

export const draftsOf = (company: ProspectCompany): CompanyDrafts => ({
  company: companyEditDraftFromCompany(company),
  contacts: (company.key_contact ?? []).map(keyContactDraftFromContact),
});
