import type { ProspectCompany } from '../data/company';
import { normalizeCompanyKeyContactList } from '../data/key-contact';

type ContactMiningStatus = 'mined_success' | 'no_contacts' | 'not_mined';

/** Whether contacts of a company were searched for, and found. */
export function getContactMiningStatus({ key_contact, company_empty }: ProspectCompany): ContactMiningStatus {
  if (normalizeCompanyKeyContactList(key_contact).length) return 'mined_success';
  return company_empty === true ? 'no_contacts' : 'not_mined';
}
