import { isSame, rebase } from '@/platform/rebase';
import type { ProspectCompany, RawContact } from '../data/company';
import { channelText } from '../rules/contact-badges';
import { fieldTexts, type EditErrors } from './check';
import {
  CONTACT_FIELDS,
  draftsOf,
  keyContactDraftFromContact,
  LIST_FIELDS,
  parseListInput,
  storedText,
  type CompanyDrafts,
  type ContactField,
  type KeyContactDraft,
} from './draft';

/** Keeps the form based on the newest company, which other users and requests change while it is open. */

/** The user's input. Stored on the device, so fields keep their names. */
export interface Typed {
  /** The stored values that the user's changes are based on. */
  first: CompanyDrafts;
  /** Current values. */
  now: CompanyDrafts;
}

/** Splits a typed list at its commas, except those within a stored entry, as in "Acme, Inc.". */
export function entriesOf(typed: string, stored: readonly string[] | null | undefined): string[] {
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
function findStored(contacts: readonly RawContact[], draft: KeyContactDraft): RawContact | undefined {
  if (draft.contactUid) return contacts.find(({ contact_uid }) => contact_uid?.trim() === draft.contactUid);
  const findBy = (fields: readonly ContactField[]) =>
    contacts.find((contact) =>
      fields.every((field) => channelText(storedText(contact, field)) === draft[field].trim()),
    );
  const isNamed = draft.name.trim() || draft.email.trim();
  return findBy(CONTACT_FIELDS) ?? (isNamed ? findBy(['name', 'email']) : undefined);
}

/**
 * Returns drafts of the stored contacts, with the keys by which the form knows them: not all have an id, and a new one gets it
 * with the save.
 */
function storedDrafts(contacts: readonly RawContact[], known: readonly KeyContactDraft[]): KeyContactDraft[] {
  const draftByKey = new Map<string, KeyContactDraft>();
  for (const draft of known) if (!draftByKey.has(draft.clientKey)) draftByKey.set(draft.clientKey, draft);
  const keyByContact = new Map<RawContact, string>();
  for (const [key, draft] of draftByKey) {
    const others = contacts.filter((contact) => !keyByContact.has(contact));
    const contact = findStored(others, draft);
    if (contact) keyByContact.set(contact, key);
  }
  return contacts.map((contact, position) => {
    const draft = keyContactDraftFromContact(contact, position);
    // Another draft may have this key already.
    const unusedKey = draftByKey.has(draft.clientKey) ? `${draft.clientKey}+` : draft.clientKey;
    return { ...draft, clientKey: keyByContact.get(contact) ?? unusedKey };
  });
}

/**
 * Applies the user's changes to the newest company. Where somebody else has changed the same field, the user's text stays and
 * `clashes` tells the other one. Both changes to a list are merged.
 */
export function rebaseForm({ first, now }: Typed, company: ProspectCompany): Typed & { clashes: EditErrors } {
  const contacts = storedDrafts(company.key_contact ?? [], [...first.contacts, ...now.contacts]);
  const newest = { ...draftsOf(company), contacts };
  if (isSame(newest, first)) return { first, now, clashes: {} };
  // Where both have changed a field, `mine` has the user's text and `theirs` the other one.
  const mine = rebase(first, now, newest);
  const theirs = rebase(first, newest, now);
  const myTexts = fieldTexts(mine);
  const merged = { ...mine.company };
  const clashes: Record<string, string> = {};
  for (const [field, theirText] of Object.entries(fieldTexts(theirs))) {
    // A contact that the user has removed stays removed, even if it was changed elsewhere.
    if (myTexts[field] === undefined || isSame(myTexts[field], theirText)) continue;
    const list = LIST_FIELDS.find((name) => name === field);
    if (list) merged[list] = mergeEntries(first.company[list], now.company[list], company[list]).join(', ');
    else clashes[field] = theirText ? `刚在别处改成了「${theirText}」` : '刚在别处清空了';
  }
  return { first: newest, now: { ...mine, company: merged }, clashes };
}
