import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';
import { activeCompanies, companiesById } from './by-id';
import { useCustomerContext } from './store';

const tickedIds = onceFor((ids: readonly number[]) => new Set(ids));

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

/** The main list without the recycle bin, for pages and pickers. */
export const useActiveCompanies = (): readonly ProspectCompany[] =>
  useCustomerContext(({ companies }) => activeCompanies(companies));

interface Labelled {
  kind: string;
  label: string;
  companyId?: number | undefined;
}

/** What stands on these tabs: a company's is called as the company is now, also after a change of its name. */
export function useTabLabels(tabs: readonly Labelled[]): readonly string[] {
  const labels = useCustomerContext(({ companies, chatCardCompanies }) =>
    JSON.stringify(
      tabs.map(({ kind, label, companyId: id }) => {
        if (kind !== 'company' || id === undefined) return label;
        const company = companiesById(companies).get(id) ?? companiesById(chatCardCompanies).get(id);
        return company?.display_name?.trim() || label;
      }),
    ),
  );
  return JSON.parse(labels) as string[];
}
