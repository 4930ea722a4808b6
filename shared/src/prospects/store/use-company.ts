import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';
import { activeCompanies, companiesById } from './by-id';
import { useCustomerContext } from './store';

const selectedIdSet = onceFor((ids: readonly number[]) => new Set(ids));

/** Returns the company's current record in the store, or `given` if there is none. */
export const useCompany = <Given extends ProspectCompany | undefined>(
  id: number,
  fallback: Given,
): ProspectCompany | Given =>
  useCustomerContext(
    ({ companies, chatCardCompanies }) =>
      companiesById(companies).get(id) ?? companiesById(chatCardCompanies).get(id),
  ) ?? fallback;

export const useIsSelected = (id: number): boolean =>
  useCustomerContext(({ selectedCompanyIds }) => selectedIdSet(selectedCompanyIds).has(id));

/** The main list without the recycle bin. */
export const useActiveCompanies = (): readonly ProspectCompany[] =>
  useCustomerContext(({ companies }) => activeCompanies(companies));

interface Labelled {
  kind: string;
  label: string;
  companyId?: number | undefined;
}

/** Returns the labels of tabs. A company's tab has the company's current name. */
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
