import type { StoreApi } from 'zustand';
import type { ProspectCompany } from '../../data/company';
import type { CustomerContextValue } from '../../store/store';

type Companies = readonly ProspectCompany[];

/** A tag or group that was changed, or with null taken away. */
interface LabelChange {
  field: 'tags' | 'sea_groups';
  id: number;
  change: { name?: string; sort_order?: number | null; color?: string | null } | null;
}

/** Corrects the companies that have it; the others, and a list without any, stay the very same. */
export function changeOnCompanies(companies: Companies, { field, id, change }: LabelChange): Companies {
  let hasChanged = false;
  const next = companies.map((company) => {
    const labels = company[field];
    if (!labels?.some((label) => label.id === id)) return company;
    hasChanged = true;
    const kept = change
      ? labels.map((label) => (label.id === id ? { ...label, ...change } : label))
      : labels.filter((label) => label.id !== id);
    return { ...company, [field]: kept };
  });
  return hasChanged ? next : companies;
}

/** Does so in every list that is in memory, once the service has made the change. */
export function changeEverywhere(
  store: Pick<StoreApi<CustomerContextValue>, 'setState'>,
  change: LabelChange,
): void {
  store.setState(({ companies, chatCardCompanies }) => ({
    companies: changeOnCompanies(companies, change),
    chatCardCompanies: changeOnCompanies(chatCardCompanies, change),
  }));
}
