import type { ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { getProspectCompanyDetail } from '../data/calls/companies';
import type { ProspectCompany } from '../data/company';
import { normalizeCompanyKeyContactList, type ProspectKeyContact } from '../data/key-contact';
import { useCustomerStore } from '../store/store';
import type { ContactActionOptions } from './use-pending-contact-actions';

/** Reads and updates the stored record of a contact. */
export function useStoredContact({ contact, companyBasicId }: ContactActionOptions) {
  const { name, contact_uid } = contact;
  const customers = useCustomerStore();
  const findStored = (company: ProspectCompany): ProspectKeyContact | undefined =>
    normalizeCompanyKeyContactList(company.key_contact).find((stored) =>
      contact_uid ? stored.contact_uid === contact_uid : stored.name === name,
    );

  /** Shows paid data immediately: reading the company may fail, and the action would be offered again. */
  const updateStored = ({ key_contact }: ProspectCompany) => {
    if (key_contact) customers.getState().patchCompany(companyBasicId, { key_contact });
  };
  const readCompany = () => getProspectCompanyDetail(companyBasicId);
  /** Returns a function that returns the company if its contact is updated. */
  const findUpdated =
    (isDone: (stored: ProspectKeyContact | undefined) => boolean) => (company: ProspectCompany) =>
      isDone(findStored(company)) ? company : undefined;
  /** Resolves an action; if its response was lost, the company's record shows whether it was done. */
  const resolve = async (
    request: Promise<ApiResult<ProspectCompany>>,
    isDone: (stored: ProspectKeyContact | undefined) => boolean,
  ): Promise<ApiResult<ProspectCompany>> => resolveOutcome(await request, readCompany, findUpdated(isDone));
  return { findStored, updateStored, resolve, readCompany, findUpdated };
}
