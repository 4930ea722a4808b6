import { useEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import type { ProspectCompany } from '../data/company';
import { activeCompanies, findCompany, type Companies } from './company-lists';
import { useCustomerContext } from './store';

const NONE: Companies = [];

/** Returns the company's current record in the store, or `fallback` if there is none. */
export const useCompany = <Fallback extends ProspectCompany | undefined>(
  id: number,
  fallback: Fallback,
): ProspectCompany | Fallback => useCustomerContext((state) => findCompany(state, id)) ?? fallback;

export const useIsSelected = (id: number): boolean =>
  useCustomerContext((state) => state.isCompanySelected(id));

/** The main list, which is kept up to date while the component shows it. */
export function useCompanies(isShown = true): Companies {
  const watchCompanies = useCustomerContext((state) => state.watchCompanies);
  useEffect(() => (isShown ? watchCompanies() : undefined), [isShown, watchCompanies]);
  return useCustomerContext(({ companies }) => (isShown ? companies : NONE));
}
/** The main list without the recycle bin. */
export const useActiveCompanies = (isShown?: boolean): Companies => activeCompanies(useCompanies(isShown));

interface Tab {
  kind: string;
  label: string;
  companyId?: number | undefined;
}

/** Returns the labels of tabs. A company's tab has the company's current name. */
export const useTabLabels = (tabs: readonly Tab[]): readonly string[] =>
  useCustomerContext(
    useShallow((state) =>
      tabs.map(({ kind, label, companyId }) => {
        const company = kind === 'company' && companyId !== undefined && findCompany(state, companyId);
        return (company && company.display_name?.trim()) || label;
      }),
    ),
  );
