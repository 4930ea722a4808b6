import type { StoreApi } from 'zustand';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { updateProspectLifecycle } from '../../data/calls/companies';
import type { ProspectCompany } from '../../data/company';
import { activeCompanies, companiesById, countByCard } from '../../store/by-id';
import { mergeCompaniesForIncrementalDisplay } from '../../store/merge';
import type { CustomerContextValue } from '../../store/store';

type Kind = 'trash' | 'restore';

const WORDS = {
  trash: {
    failed: '移入回收站失败',
    some: '已移入',
    all: (count: number) => `已将 ${count} 条潜客移入回收站`,
  },
  restore: { failed: '恢复潜客失败', some: '已恢复', all: (count: number) => `已恢复 ${count} 条潜客` },
};

function updateCardCounts(
  cardCounts: CustomerContextValue['cardCounts'],
  moved: readonly ProspectCompany[],
  sign: 1 | -1,
): CustomerContextValue['cardCounts'] {
  const countByCardId = countByCard(moved);
  return Object.fromEntries(
    Object.entries(cardCounts).map(([card, count]) => [
      card,
      count + sign * (countByCardId.get(Number(card)) ?? 0),
    ]),
  );
}

/**
 * Moves companies into the recycle bin or back, updates the lists in memory and shows the result. Returns the ids
 * that are now in the target state, or null if the request failed.
 *
 * @param trashed the companies in the recycle bin, because the main list no longer contains them
 */
export async function changeLifecycle(
  store: StoreApi<CustomerContextValue>,
  kind: Kind,
  ids: readonly number[],
  trashed: readonly ProspectCompany[] = store.getState().chatCardCompanies,
): Promise<ReadonlySet<number> | null> {
  const response = await updateProspectLifecycle(kind, ids);
  const { failed, some, all } = WORDS[kind];
  if (response.error !== undefined) {
    showGlobalErrorNotice(response, { fallback: failed });
    return null;
  }
  const { updated_ids, updated_count, failed_count } = response.data;
  const updated = new Set(updated_ids);
  const patchUpdated = (part: Partial<ProspectCompany>) => (companies: readonly ProspectCompany[]) =>
    companies.map((company) => (updated.has(company.id) ? { ...company, ...part } : company));
  const { companies: listed, chatCardCompanies, ...state } = store.getState();
  const { setCompanies, setChatCardCompanies, selectedCompanyIds, setSelectedCompanyIds } = state;
  const loaded = [...companiesById([...trashed, ...chatCardCompanies, ...listed]).values()];
  const active = companiesById(activeCompanies([...chatCardCompanies, ...listed]));
  // Without those that an earlier press has moved.
  const newlyMoved = loaded.filter(({ id }) => updated.has(id) && active.has(id) === (kind === 'trash'));
  // `countByCard` ignores deleted companies.
  const moved = patchUpdated({ is_deleted: false })(newlyMoved);
  // Chats show the number of found companies without loading their lists.
  store.setState(({ cardCounts }) => ({
    cardCounts: updateCardCounts(cardCounts, moved, kind === 'trash' ? -1 : 1),
  }));
  if (kind === 'trash') {
    setCompanies((companies) => companies.filter(({ id }) => !updated.has(id)));
    // Stays visible in the chat's list, where it can be restored.
    setChatCardCompanies(patchUpdated({ is_deleted: true }));
  } else {
    const markRestored = patchUpdated({ is_deleted: false, deleted_at: null });
    setCompanies((companies) =>
      mergeCompaniesForIncrementalDisplay(
        markRestored(companies),
        markRestored(trashed.filter(({ id }) => updated.has(id))),
      ),
    );
    setChatCardCompanies(markRestored);
  }
  // Keeps companies selected that were added meanwhile or could not be moved; the notice only counts them.
  setSelectedCompanyIds(selectedCompanyIds.filter((id) => !updated.has(id)));
  if (failed_count > 0) showGlobalToast(`${some} ${updated_count} 条，${failed_count} 条未处理`, 'warning');
  else showGlobalToast(all(updated_count), 'success');
  return updated;
}
