import { isSame } from '@/platform/rebase';
import type { ProspectCompanyChanges } from '../data/calls/companies';
import type { ProspectCompany, RawContact } from '../data/company';
import { findCountryCode } from '../data/country-code';
import {
  CONTACT_FIELDS,
  LIST_FIELDS,
  PLAIN_FIELDS,
  storedText,
  type CompanyDrafts,
  type CompanyField,
  type ContactField,
} from './draft';
import { entriesOf, rebaseForm, type Typed } from './rebase-form';

type Contacts = CompanyDrafts['contacts'];
/** Returns all contacts of the form. Texts that the user did not change stay as stored. */
function contactsToSend(
  first: Contacts,
  now: Contacts,
  stored: readonly RawContact[],
): (RawContact & Record<ContactField, string>)[] {
  return now.map((draft) => {
    const index = first.findIndex(({ clientKey }) => clientKey === draft.clientKey);
    const contact = stored[index];
    const textOf = (field: ContactField) =>
      contact && first[index]?.[field] === draft[field] ? storedText(contact, field) : draft[field].trim();
    return {
      ...(contact?.contact_uid && { contact_uid: contact.contact_uid }),
      ...(Object.fromEntries(CONTACT_FIELDS.map((field) => [field, textOf(field)])) as Record<
        ContactField,
        string
      >),
    };
  });
}

/**
 * Returns the fields that the user has changed and the newest company does not have yet; undefined if there are none. Compares
 * texts, not stored values: a field is only sent if the user changed its text.
 */
export function buildCompanyEditPayload(
  typed: Typed,
  newest: ProspectCompany,
): ProspectCompanyChanges | undefined {
  const { first, now } = rebaseForm(typed, newest);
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
  for (const field of LIST_FIELDS) {
    const text = changedText(field);
    if (text !== undefined) fields[field] = entriesOf(text, newest[field]);
  }
  if (!isSame(now.contacts, first.contacts))
    fields.key_contact = contactsToSend(first.contacts, now.contacts, newest.key_contact ?? []);
  return Object.keys(fields).length ? fields : undefined;
}
