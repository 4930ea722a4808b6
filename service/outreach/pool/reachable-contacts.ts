import { EMPTY_CONTACT, type KeyContact, type ProspectCompany } from '../../prospects/records';

/** Contacts with an unlocked mail address. */
export const contactsWithEmail = ({ key_contact }: Pick<ProspectCompany, 'key_contact'>): KeyContact[] =>
  key_contact.filter(({ email, email_locked }) => email.includes('@') && !email_locked);

/** Recipients of outreach mails: the contacts, or else the company's own address. */
export function reachableContacts(
  company: Pick<ProspectCompany, 'key_contact' | 'email_addresses'>,
): KeyContact[] {
  const people = contactsWithEmail(company);
  const email = company.email_addresses.find((address) => address.includes('@'));
  return people.length || !email ? people : [{ ...EMPTY_CONTACT, contact_uid: email, email }];
}
