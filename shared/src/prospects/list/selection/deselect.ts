import { useEffect } from 'react';
import { useToast } from '@/design/theme';
import type { ProspectCompany } from '../../data/company';
import { activeCompanies, companiesById } from '../../store/company-lists';
import { useCustomerStore, type CustomerContextValue } from '../../store/store';
import type { CompanyCardListProps } from '../props';

/** Deselects companies that can no longer be selected, so that the next batch action excludes them. */

const isListed = ({ companies }: CustomerContextValue, id: number): boolean =>
  companiesById(activeCompanies(companies)).has(id);
const isTrashed = ({ chatCardCompanies }: CustomerContextValue, id: number): boolean =>
  companiesById(chatCardCompanies).get(id)?.is_deleted === true;

/**
 * Deselects companies that were removed from the lists, for example by another device. A chat's list still shows
 * deleted companies.
 */
export function deselectRemoved(state: CustomerContextValue, previous: CustomerContextValue): void {
  const { selectedCompanyIds: ids, companiesComplete } = state;
  const areSame =
    state.companies === previous.companies && state.chatCardCompanies === previous.chatCardCompanies;
  if (!ids.length || areSame) return;
  const wasRemoved = (id: number) =>
    (companiesComplete && isListed(previous, id) && !isListed(state, id)) ||
    (isTrashed(state, id) && !isTrashed(previous, id));
  const remaining = ids.filter((id) => !wasRemoved(id));
  if (remaining.length < ids.length) state.setSelectedCompanyIds(remaining);
}

/** Deselects companies that become blocked, including hidden ones, and shows a notice. */
export function useDeselectBlocked(
  companies: readonly ProspectCompany[],
  blockReason: CompanyCardListProps['selectionBlockReason'],
): void {
  const store = useCustomerStore();
  const { showToast } = useToast();
  useEffect(() => {
    if (!blockReason) return;
    const check = () => {
      const { selectedCompanyIds, setSelectedCompanyIds, companies: all } = store.getState();
      if (!selectedCompanyIds.length) return;
      const allowed = selectedCompanyIds.filter((id) => {
        const company = companiesById(companies).get(id) ?? companiesById(all).get(id);
        return !company || !blockReason(company);
      });
      if (allowed.length === selectedCompanyIds.length) return;
      setSelectedCompanyIds(allowed);
      showToast('部分已选潜客不满足入池条件，已取消选中', 'info');
    };
    check();
    return store.subscribe((state, before) => {
      if (state.selectedCompanyIds !== before.selectedCompanyIds) check();
    });
  }, [companies, blockReason, store, showToast]);
}
