import type { ProspectCompany } from '../data/company';
import { CONTACT_FIELDS, draftsOf, type CompanyDrafts, type KeyContactDraft } from './draft';

const isSame = (written: string, other: string | undefined) => written.trim() === other?.trim();

/** Whether the stored company equals the form. */
export function isStored({ company, contacts }: CompanyDrafts, stored: ProspectCompany): boolean {
  const storedDrafts = draftsOf(stored);
  return (
    (Object.keys(company) as (keyof typeof company)[]).every((field) =>
      isSame(company[field], storedDrafts.company[field]),
    ) &&
    contacts.length === storedDrafts.contacts.length &&
    contacts.every((contact, index) =>
      CONTACT_FIELDS.every((field) => isSame(contact[field], storedDrafts.contacts[index]?.[field])),
    )
  );
}

/**
 * Updates a form that was changed while it was being saved: the sent values become the stored ones, and new contacts
 * get their ids, so that they are not added twice.
 */
export function rebaseAfterSave(
  sent: CompanyDrafts,
  now: CompanyDrafts,
  saved: ProspectCompany,
): { first: CompanyDrafts; now: CompanyDrafts } {
  const sentUids = new Set(sent.contacts.map(({ contactUid }) => contactUid));
  const newContacts = (saved.key_contact ?? []).filter(
    ({ contact_uid }) => !sentUids.has(contact_uid ?? undefined),
  );
  const uids = new Map<string, string | undefined>();
  for (const { clientKey, contactUid, name, email } of sent.contacts) {
    if (contactUid) continue;
    const index = newContacts.findIndex(
      (contact) => (contact.name ?? '') === name.trim() && (contact.email ?? '') === email.trim(),
    );
    if (index >= 0) uids.set(clientKey, newContacts.splice(index, 1)[0]?.contact_uid ?? undefined);
  }
  const withUid = (draft: KeyContactDraft): KeyContactDraft =>
    uids.has(draft.clientKey) ? { ...draft, contactUid: uids.get(draft.clientKey) } : draft;
  return {
    first: { ...sent, contacts: sent.contacts.map(withUid) },
    now: { ...now, contacts: now.contacts.map(withUid) },
  };
}
