import { useEffect } from 'react';
import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';
import { activeCompanies, companiesById, type Companies } from './by-id';
import { useCustomerContext } from './store';

const NONE: Companies = [];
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

/** The main list, which is kept up to date while the component shows it. */
export function useCompanies(isShown = true): Companies {
  const watchCompanies = useCustomerContext((state) => state.watchCompanies);
  useEffect(() => (isShown ? watchCompanies() : undefined), [isShown, watchCompanies]);
  return useCustomerContext(({ companies }) => (isShown ? companies : NONE));
}
/** The main list without the recycle bin. */
export const useActiveCompanies = (isShown?: boolean): Companies => activeCompanies(useCompanies(isShown));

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
