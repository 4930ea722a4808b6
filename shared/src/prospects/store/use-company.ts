import type { ProspectCompany } from '../data/company';
import { useCustomerContext } from './store';

/** Made once for each list: a tick or a change of one company then redraws its row alone, however many there are. */
function once<List extends object, Index>(make: (list: List) => Index): (list: List) => Index {
  const made = new WeakMap<List, Index>();
  return (list) => {
    let index = made.get(list);
    if (index === undefined) made.set(list, (index = make(list)));
    return index;
  };
}
const companiesById = once(
  (companies: readonly ProspectCompany[]) => new Map(companies.map((company) => [company.id, company])),
);
const tickedIds = once((ids: readonly number[]) => new Set(ids));

/** The company as the lists know it now, else as it was handed over. */
export const useCompany = <Given extends ProspectCompany | undefined>(
  id: number,
  given: Given,
): ProspectCompany | Given =>
  useCustomerContext(
    ({ companies, chatCardCompanies }) =>
      companiesById(companies).get(id) ?? companiesById(chatCardCompanies).get(id),
  ) ?? given;

export const useIsSelected = (id: number): boolean =>
  useCustomerContext(({ selectedCompanyIds }) => tickedIds(selectedCompanyIds).has(id));

/** Whether every company of the main list is ticked, not only those on show. */
export const useAllVisibleSelected = (): boolean =>
  useCustomerContext(({ companies, selectedCompanyIds }) => {
    const ticked = tickedIds(selectedCompanyIds);
    return companies.length > 0 && companies.every(({ id }) => ticked.has(id));
  });
