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

export interface CompanyEditPayload {
  /** What the user has changed, and nothing else. */
  fields: ProspectCompanyChanges;
  changedCount: number;
}

/** The entries of a list as typed. One that is stored with a comma in it stays one while it stands there. */
function entriesOf(typed: string, stored: readonly string[] | null | undefined): string[] {
  const entries = parseListInput(typed);
  for (const entry of stored ?? []) {
    const parts = parseListInput(entry);
    if (parts.length < 2) continue;
    const at = entries.findIndex((_, start) => parts.every((part, step) => entries[start + step] === part));
    if (at >= 0) entries.splice(at, parts.length, entry);
  }
  return entries;
}

/** The entries as typed, and behind them those that have been stored while the form was open. */
function mergeEntries(first: string, typed: string, newest: readonly string[] | null | undefined): string[] {
  const entries = entriesOf(typed, newest);
  const known = new Set([...entriesOf(first, newest), ...entries]);
  const isNew = (entry: string) => channelText(entry) !== '' && !known.has(entry.trim());
  return [...entries, ...(newest ?? []).filter(isNew)];
}

type Sent = RawContact & Record<ContactField, string>;
const sentContact = (uid: string | null | undefined, textOf: (field: ContactField) => string): Sent => ({
  ...(uid && { contact_uid: uid }),
  ...(Object.fromEntries(CONTACT_FIELDS.map((field) => [field, textOf(field)])) as Record<
    ContactField,
    string
  >),
});

/**
 * All people as they are to be stored: `newest` with nothing but the user's own changes in it. Who was found while the form was
 * open stays, and so do numbers paid for meanwhile. Nothing when the user has changed nobody.
 *
 * @param first the drafts as they were first shown
 * @param newest what is stored at the time of sending
 */
export function mergeContacts(
  first: readonly KeyContactDraft[],
  now: readonly KeyContactDraft[],
  newest: readonly RawContact[],
): Sent[] | undefined {
  const firstOf = new Map(first.map((draft) => [draft.clientKey, draft]));
  const isKept = (draft: KeyContactDraft, field: ContactField) =>
    firstOf.get(draft.clientKey)?.[field].trim() === draft[field].trim();
  const isUntouched = (draft: KeyContactDraft) => CONTACT_FIELDS.every((field) => isKept(draft, field));
  const present = new Set(now.map(({ clientKey }) => clientKey));
  const removed = first.filter(({ clientKey }) => !present.has(clientKey));
  if (!removed.length && now.every(isUntouched)) return undefined;

  const others = [...newest];
  /** The stored person behind a draft, who is then accounted for. */
  const take = (draft: KeyContactDraft | undefined): RawContact | undefined => {
    if (!draft) return undefined;
    const placeBy = (fields: readonly ContactField[]) =>
      others.findIndex((contact) =>
        fields.every((field) => channelText(storedText(contact, field)) === draft[field].trim()),
      );
    // Of two people with one name, the one who is the same in everything.
    const same = draft.contactUid ? -1 : placeBy(CONTACT_FIELDS);
    const at = draft.contactUid
      ? others.findIndex(({ contact_uid }) => contact_uid?.trim() === draft.contactUid)
      : same < 0
        ? placeBy(['name', 'email'])
        : same;
    return at < 0 ? undefined : others.splice(at, 1)[0];
  };
  removed.forEach(take);
  const edited = now.flatMap((draft) => {
    // Who is new here may be stored by now: an earlier save whose answer was lost has added them.
    const stored = take(firstOf.get(draft.clientKey) ?? draft);
    // Removed by somebody else meanwhile; what the user has written is kept all the same.
    if (!stored && isUntouched(draft)) return [];
    return sentContact(stored?.contact_uid, (field) =>
      stored && isKept(draft, field) ? storedText(stored, field) : draft[field].trim(),
    );
  });
  return [
    ...edited,
    ...others.map((contact) => sentContact(contact.contact_uid, (field) => storedText(contact, field))),
  ];
}

const SHORT_NAMES: Readonly<Record<string, string>> = { uk: 'GB', usa: 'US', uae: 'AE' };

/** Flags and filters go by the code; people also write the name, in Chinese or English. */
function codeOfCountry(written: string): string {
  const english = new Intl.DisplayNames('en', { type: 'region' });
  const name = written.toLowerCase();
  const named = Object.entries(countryFlagNameMap).find(
    ([code, chinese]) => chinese === name || english.of(code.toUpperCase())?.toLowerCase() === name,
  );
  return named?.[0].toUpperCase() ?? SHORT_NAMES[name] ?? written;
}

/** A field is changed when its text is another one than was first shown, whatever that text was made from. */
export function buildCompanyEditPayload(
  first: CompanyDrafts,
  now: CompanyDrafts,
  newest: ProspectCompany,
): CompanyEditPayload {
  const fields: ProspectCompanyChanges = {};
  const changed = (field: CompanyField): string | undefined => {
    const text = now.company[field].trim();
    return text === first.company[field].trim() ? undefined : text;
  };
  const name = changed('display_name');
  if (name !== undefined) fields.display_name = name;
  const website = changed('website');
  if (website !== undefined) fields.website_url = website;
  for (const field of PLAIN_FIELDS) {
    const text = changed(field);
    if (text !== undefined) fields[field] = field === 'country_code' ? codeOfCountry(text) : text;
  }
  for (const field of ['email_addresses', 'key_words'] as const) {
    const text = changed(field);
    if (text !== undefined) fields[field] = mergeEntries(first.company[field], text, newest[field]);
  }
  const contacts = mergeContacts(first.contacts, now.contacts, newest.key_contact ?? []);
  if (contacts) fields.key_contact = contacts;
  return { fields, changedCount: Object.keys(fields).length };
}
