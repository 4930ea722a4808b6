import { isSame, rebase } from '@/platform/rebase';
import type { ProspectCompanyChanges } from '../data/calls/companies';
import type { ProspectCompany, RawContact } from '../data/company';
import { findCountryCode } from '../data/country-code';
import { channelText } from '../rules/contact-badges';
import { fieldTexts, type EditErrors } from './check';
import {
  CONTACT_FIELDS,
  draftsOf,
  keyContactDraftFromContact,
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

/** Finds a draft's contact by its id; a new contact by all its fields, else by name and address. */
function indexOfStored(contacts: readonly RawContact[], draft: KeyContactDraft): number {
  if (draft.contactUid)
    return contacts.findIndex(({ contact_uid }) => contact_uid?.trim() === draft.contactUid);
  const findIndexBy = (fields: readonly ContactField[]) =>
    contacts.findIndex((contact) =>
      fields.every((field) => channelText(storedText(contact, field)) === draft[field].trim()),
    );
  const exactMatch = findIndexBy(CONTACT_FIELDS);
  const isNamed = draft.name.trim() || draft.email.trim();
  return exactMatch < 0 && isNamed ? findIndexBy(['name', 'email']) : exactMatch;
}

/**
 * Drafts of the stored contacts, with the keys by which the form knows them: not all have an id, and a new one gets it with the
 * save.
 */
function storedDrafts(contacts: readonly RawContact[], known: readonly KeyContactDraft[]): KeyContactDraft[] {
  const drafts = contacts.map(keyContactDraftFromContact);
  const others = contacts.map((contact, index) => ({ contact, index }));
  const keys = new Set<string>();
  for (const draft of known) {
    const { clientKey } = draft;
    if (keys.has(clientKey)) continue;
    keys.add(clientKey);
    const position = indexOfStored(
      others.map(({ contact }) => contact),
      draft,
    );
    const [found] = position < 0 ? [] : others.splice(position, 1);
    if (found) drafts[found.index] = { ...drafts[found.index]!, clientKey };
  }
  for (const { index } of others)
    if (keys.has(drafts[index]!.clientKey))
      drafts[index] = { ...drafts[index]!, clientKey: `${drafts[index]!.clientKey}+` };
  return drafts;
}

export interface Typed {
  /** The stored values that the user's changes are based on. */
  first: CompanyDrafts;
  /** Current values. */
  now: CompanyDrafts;
}

/**
 * Applies the user's changes to the newest company. Where somebody else has changed the same field, the user's text stays and
 * `clashes` tells the other one.
 */
export function rebaseForm({ first, now }: Typed, company: ProspectCompany): Typed & { clashes: EditErrors } {
  const contacts = storedDrafts(company.key_contact ?? [], [...first.contacts, ...now.contacts]);
  const newest = { ...draftsOf(company), contacts };
  if (isSame(newest, first)) return { first, now, clashes: {} };
  const mine = rebase(first, now, newest);
  const texts = fieldTexts(mine);
  const clashes = Object.entries(fieldTexts(rebase(first, newest, now))).filter(
    ([field, text]) => texts[field] !== undefined && !isSame(texts[field], text),
  );
  const lists = (['email_addresses', 'key_words'] as const).filter((field) =>
    clashes.some(([name]) => name === field),
  );
  const merged = lists.map((field) => [
    field,
    mergeEntries(first.company[field], now.company[field], company[field]).join(', '),
  ]);
  return {
    first: newest,
    now: { ...mine, company: { ...mine.company, ...Object.fromEntries(merged) } },
    clashes: Object.fromEntries(
      clashes
        .filter(([field]) => !lists.some((name) => name === field))
        .map(([field, text]) => [field, text ? `刚在别处改成了「${text}」` : '刚在别处清空了']),
    ),
  };
}

type SentContact = RawContact & Record<ContactField, string>;
/**
 * Applies the user's changes to the newest contacts. Contacts and numbers found while the form was open stay. Returns undefined
 * if the user changed no contact.
 *
 * @param initial the drafts when the form was opened
 * @param newest the contacts stored at the time of sending
 */
export function mergeContacts(
  initial: readonly KeyContactDraft[],
  current: readonly KeyContactDraft[],
  newest: readonly RawContact[],
): SentContact[] | undefined {
  const first: readonly KeyContactDraft[] = storedDrafts(newest, [...initial, ...current]);
  const now = rebase(initial, current, first);
  if (isSame(now, first)) return undefined;
  return now.map((draft) => {
    const index = first.findIndex(({ clientKey }) => clientKey === draft.clientKey);
    const stored = newest[index];
    const textOf = (field: ContactField) =>
      stored && first[index]?.[field] === draft[field] ? storedText(stored, field) : draft[field].trim();
    return {
      ...(stored?.contact_uid && { contact_uid: stored.contact_uid }),
      ...(Object.fromEntries(CONTACT_FIELDS.map((field) => [field, textOf(field)])) as Record<
        ContactField,
        string
      >),
    };
  });
}

/** Compares texts, not stored values: a field is only sent if the user changed its text. */
export function buildCompanyEditPayload(
  initial: CompanyDrafts,
  current: CompanyDrafts,
  newest: ProspectCompany,
): CompanyEditPayload {
  const { first, now } = rebaseForm({ first: initial, now: current }, newest);
  const fields: ProspectCompanyChanges = {};
  const changedText = (field: CompanyField): string | undefined => {
    const text = now.company[field].trim();
    return text === first.company[field].trim() ? undefined : text;
  };
  const name = changedText('display_name');
  if (name !== undefined) fields.display_name = name;
  const website = changedText('website');
  if (website !== undefined) fields.website_url = website;
  for (const field of PLAIN_FIELDS) {
    const text = changedText(field);
    if (text !== undefined) fields[field] = field === 'country_code' ? (findCountryCode(text) ?? text) : text;
  }
  for (const field of ['email_addresses', 'key_words'] as const) {
    const text = changedText(field);
    if (text !== undefined) fields[field] = entriesOf(text, newest[field]);
  }
  const contacts = mergeContacts(first.contacts, now.contacts, newest.key_contact ?? []);
  if (contacts) fields.key_contact = contacts;
  return { fields, changedCount: Object.keys(fields).length };
}
