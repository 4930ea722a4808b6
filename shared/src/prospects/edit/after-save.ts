import type { ProspectCompany } from '../data/company';
import { CONTACT_FIELDS, draftsOf, type CompanyDrafts, type KeyContactDraft } from './draft';

const isSame = (written: string, other: string | undefined) => written.trim() === other?.trim();

/** Whether a company is as somebody has written it. */
export function isStored({ company, contacts }: CompanyDrafts, stored: ProspectCompany): boolean {
  const there = draftsOf(stored);
  return (
    (Object.keys(company) as (keyof typeof company)[]).every((field) =>
      isSame(company[field], there.company[field]),
    ) &&
    contacts.length === there.contacts.length &&
    contacts.every((contact, at) =>
      CONTACT_FIELDS.every((field) => isSame(contact[field], there.contacts[at]?.[field])),
    )
  );
}

/**
 * A form in which more was typed while it was being saved: what was sent is now what is stored. People who were new are known to
 * the service by now, and would otherwise be added once more.
 */
export function afterSave(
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
