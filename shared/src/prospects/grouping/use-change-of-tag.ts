import type { ProspectTag } from '../data/tag';
import { useCustomerStore } from '../store/store';
import { changeOnCompanies } from './change-memberships';

/** Once the service has changed or, with null, deleted a tag: reads the tags again and corrects all loaded companies. */
export function useChangeOfTag() {
  const store = useCustomerStore();
  return async (id: number, change: Partial<ProspectTag> | null): Promise<void> => {
    const { refreshTags, setCompanies, setChatCardCompanies } = store.getState();
    await refreshTags();
    setCompanies((companies) => changeOnCompanies(companies, 'tags', id, change));
    setChatCardCompanies((companies) => changeOnCompanies(companies, 'tags', id, change));
  };
}
