import type { ProspectCompanyChanges } from '../data/calls/companies';
import type { ProspectCompany, RawContact } from '../data/company';
import { countryFlagNameMap } from '../data/countries';
import { channelText } from '../rules/contact-badges';
import {
  CONTACT_FIELDS,
  parseListInput,
  PLAIN_FIELDS,
  storedText,
  type CompanyDrafts,
  type CompanyField,
  type ContactField,
  type KeyContactDraft,
} from './draft';

interface CompanyEditPayload {
  /** Only the fields that the user changed. */
  fields: ProspectCompanyChanges;
  changedCount: number;
}

/** Splits a typed list at its commas, except those within a stored entry, as in "Acme, Inc.". */
function entriesOf(typed: string, stored: readonly string[] | null | undefined): string[] {
  const entries = parseListInput(typed);
  for (const entry of stored ?? []) {
    const parts = parseListInput(entry);
    if (parts.length < 2) continue;
    const index = entries.findIndex((_, first) =>
      parts.every((part, step) => entries[first + step] === part),
    );
    if (index >= 0) entries.splice(index, parts.length, entry);
  }
  return entries;
}

/** Returns the typed entries, followed by those stored while the form was open. */
function mergeEntries(
  initial: string,
  typed: string,
  newest: readonly string[] | null | undefined,
): string[] {
  const entries = entriesOf(typed, newest);
  const knownEntries = new Set([...entriesOf(initial, newest), ...entries]);
  const isNew = (entry: string) => channelText(entry) !== '' && !knownEntries.has(entry.trim());
  return [...entries, ...(newest ?? []).filter(isNew)];
}

type SentContact = RawContact & Record<ContactField, string>;
const toSentContact = (
  uid: string | null | undefined,
  textOf: (field: ContactField) => string,
): SentContact => ({
  ...(uid && { contact_uid: uid }),
  ...(Object.fromEntries(CONTACT_FIELDS.map((field) => [field, textOf(field)])) as Record<
    ContactField,
    string
  >),
});

/** Finds a draft's contact by its id; a new contact by all its fields, else by name and address. */
function indexOfStored(contacts: readonly RawContact[], draft: KeyContactDraft): number {
  if (draft.contactUid)
    return contacts.findIndex(({ contact_uid }) => contact_uid?.trim() === draft.contactUid);
  const findIndexBy = (fields: readonly ContactField[]) =>
    contacts.findIndex((contact) =>
      fields.every((field) => channelText(storedText(contact, field)) === draft[field].trim()),
    );
  const exactMatch = findIndexBy(CONTACT_FIELDS);
  return exactMatch < 0 ? findIndexBy(['name', 'email']) : exactMatch;
}

/**
 * Merges the user's changes into the newest contacts. Contacts and numbers found while the form was open stay.
 * Returns undefined if the user changed no contact.
 *
 * @param initial the drafts when the form was opened
 * @param newest the contacts stored at the time of sending
 */
export function mergeContacts(
  initial: readonly KeyContactDraft[],
  current: readonly KeyContactDraft[],
  newest: readonly RawContact[],
): SentContact[] | undefined {
  const initialByKey = new Map(initial.map((draft) => [draft.clientKey, draft]));
  const isFieldUnchanged = (draft: KeyContactDraft, field: ContactField) =>
    initialByKey.get(draft.clientKey)?.[field].trim() === draft[field].trim();
  const isContactUnchanged = (draft: KeyContactDraft) =>
    CONTACT_FIELDS.every((field) => isFieldUnchanged(draft, field));
  const present = new Set(current.map(({ clientKey }) => clientKey));
  const removed = initial.filter(({ clientKey }) => !present.has(clientKey));
  if (!removed.length && current.every(isContactUnchanged)) return undefined;

  const others = [...newest];
  /** Removes the stored contact of a draft from `others` and returns it. */
  const takeStored = (draft: KeyContactDraft): RawContact | undefined => {
    const index = indexOfStored(others, draft);
    return index < 0 ? undefined : others.splice(index, 1)[0];
  };
  removed.forEach(takeStored);
  const edited = current.flatMap((draft) => {
    // A new contact may already be stored by an earlier save whose response was lost.
    const stored = takeStored(initialByKey.get(draft.clientKey) ?? draft);
    // Removed by another user meanwhile; kept only if this user changed it.
    if (!stored && isContactUnchanged(draft)) return [];
    return toSentContact(stored?.contact_uid, (field) =>
      stored && isFieldUnchanged(draft, field) ? storedText(stored, field) : draft[field].trim(),
    );
  });
  return [
    ...edited,
    ...others.map((contact) => toSentContact(contact.contact_uid, (field) => storedText(contact, field))),
  ];
}

const SHORT_NAMES: Readonly<Record<string, string>> = { uk: 'GB', usa: 'US', uae: 'AE' };

/** Returns the country code for a code or a Chinese or English name: flags and filters need the code. */
function toCountryCode(input: string): string {
  const english = new Intl.DisplayNames('en', { type: 'region' });
  const name = input.toLowerCase();
  const named = Object.entries(countryFlagNameMap).find(
    ([code, chinese]) => chinese === name || english.of(code.toUpperCase())?.toLowerCase() === name,
  );
  return named?.[0].toUpperCase() ?? SHORT_NAMES[name] ?? input;
}

/** Compares texts, not stored values: a field is only sent if the user changed its text. */
export function buildCompanyEditPayload(
  initial: CompanyDrafts,
  current: CompanyDrafts,
  newest: ProspectCompany,
): CompanyEditPayload {
  const fields: ProspectCompanyChanges = {};
  const changedText = (field: CompanyField): string | undefined => {
    const text = current.company[field].trim();
    return text === initial.company[field].trim() ? undefined : text;
  };
  const name = changedText('display_name');
  if (name !== undefined) fields.display_name = name;
  const website = changedText('website');
  if (website !== undefined) fields.website_url = website;
  for (const field of PLAIN_FIELDS) {
    const text = changedText(field);
    if (text !== undefined) fields[field] = field === 'country_code' ? toCountryCode(text) : text;
  }
  for (const field of ['email_addresses', 'key_words'] as const) {
    const text = changedText(field);
    if (text !== undefined) fields[field] = mergeEntries(initial.company[field], text, newest[field]);
  }
  const contacts = mergeContacts(initial.contacts, current.contacts, newest.key_contact ?? []);
  if (contacts) fields.key_contact = contacts;
  return { fields, changedCount: Object.keys(fields).length };
}
