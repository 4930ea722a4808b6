import type { ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';
import { poll } from '@/core/http/poll';
import { getProspectCompanyDetail } from '../data/calls/companies';
import type { ProspectCompany } from '../data/company';
import { normalizeCompanyKeyContactList, type ProspectKeyContact } from '../data/key-contact';
import { useCustomerStore } from '../store/store';
import type { ContactWorkOptions } from './use-work';

/** Somebody as the service has them, within their company. */
export function useStoredContact({ contact, companyBasicId }: ContactWorkOptions) {
  const { name, contact_uid } = contact;
  const customers = useCustomerStore();
  const personIn = (company: ProspectCompany): ProspectKeyContact | undefined =>
    normalizeCompanyKeyContactList(company.key_contact).find((person) =>
      contact_uid ? person.contact_uid === contact_uid : person.name === name,
    );

  /** What was paid for shows at once: reading the company anew may fail, and the deed would be offered again. */
  const show = ({ key_contact }: ProspectCompany) => {
    if (key_contact) customers.getState().patchCompany(companyBasicId, { key_contact });
  };
  /** A deed whose answer is lost may have been done: then the company tells it. */
  const ask = async (
    deed: Promise<ApiResult<ProspectCompany>>,
    isDone: (person: ProspectKeyContact) => boolean,
  ): Promise<ApiResult<ProspectCompany>> =>
    resolveOutcome(
      await deed,
      () => getProspectCompanyDetail(companyBasicId),
      (company) => {
        const person = personIn(company);
        return person && isDone(person) ? company : undefined;
      },
    );
  /** Looks every few seconds until the service is done with them; nothing when that takes longer than given. */
  const awaitThem = async (
    isDone: (person: ProspectKeyContact | undefined) => boolean,
    every: number,
    atMost: number,
  ): Promise<ProspectCompany | undefined> => {
    const outcome = await poll({
      ask: () => getProspectCompanyDetail(companyBasicId),
      ended: (company) => isDone(personIn(company)),
      every,
      atMost,
      failuresAllowed: Infinity,
    });
    return outcome.end === 'done' ? outcome.answer : undefined;
  };
  return { personIn, show, ask, awaitThem };
}
