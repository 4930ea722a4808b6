import type { ProspectCompany } from '../data/company';
import { CONTACT_FIELDS, draftsOf, type CompanyDrafts, type KeyContactDraft } from './draft';

const isSame = (written: string, other: string | undefined) => written.trim() === other?.trim();

/** Whether the stored company equals the form. */
export function isStored({ company, contacts }: CompanyDrafts, stored: ProspectCompany): boolean {
  const there = draftsOf(stored);
  return (
    (Object.keys(company) as (keyof typeof company)[]).every((field) =>
      isSame(company[field], there.company[field]),
    ) &&
    contacts.length === there.contacts.length &&
    contacts.every((contact, index) =>
      CONTACT_FIELDS.every((field) => isSame(contact[field], there.contacts[index]?.[field])),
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
  const known = new Set(sent.contacts.map(({ contactUid }) => contactUid));
  const fresh = (saved.key_contact ?? []).filter(({ contact_uid }) => !known.has(contact_uid ?? undefined));
  const uids = new Map<string, string | undefined>();
  for (const { clientKey, contactUid, name, email } of sent.contacts) {
    if (contactUid) continue;
    const at = fresh.findIndex(
      (contact) => (contact.name ?? '') === name.trim() && (contact.email ?? '') === email.trim(),
    );
    if (at >= 0) uids.set(clientKey, fresh.splice(at, 1)[0]?.contact_uid ?? undefined);
  }
  const named = (draft: KeyContactDraft): KeyContactDraft =>
    uids.has(draft.clientKey) ? { ...draft, contactUid: uids.get(draft.clientKey) } : draft;
  return {
    first: { ...sent, contacts: sent.contacts.map(named) },
    now: { ...now, contacts: now.contacts.map(named) },
  };
}
