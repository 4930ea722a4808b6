import type { StoreApi } from 'zustand';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { updateProspectLifecycle, type LifecycleAction } from '../../data/calls/companies';
import type { ProspectCompany } from '../../data/company';
import { activeCompanies, companiesById, countByCard, type Companies } from '../../store/company-lists';
import { mergeCompaniesForIncrementalDisplay } from '../../store/merge';
import type { CustomerContextValue } from '../../store/store';

const WORDS = {
  trash: {
    failed: '移入回收站失败',
    some: '已移入',
    all: (count: number) => `已将 ${count} 条潜客移入回收站`,
  },
  restore: { failed: '恢复潜客失败', some: '已恢复', all: (count: number) => `已恢复 ${count} 条潜客` },
};

type Lists = Pick<CustomerContextValue, 'companies' | 'chatCardCompanies' | 'cardCounts'>;
interface Change {
  action: LifecycleAction;
  /** The companies that are now in the target state. */
  ids: ReadonlySet<number>;
  /** The companies in the recycle bin, because the main list does not contain them. */
  trashed: Companies;
}

/** Updates the number of companies of each chat card, which chats show without loading the lists. */
function changeCardCounts({ companies, chatCardCompanies, cardCounts }: Lists, change: Change) {
  const { action, ids, trashed } = change;
  const isTrashing = action === 'trash';
  const known = companiesById([...trashed, ...chatCardCompanies, ...companies]);
  const active = companiesById(activeCompanies([...chatCardCompanies, ...companies]));
  // An earlier press may have moved some already, which are counted.
  const moved = [...known.values()].filter(({ id }) => ids.has(id) && active.has(id) === isTrashing);
  const movedByCard = countByCard(moved);
  return Object.fromEntries(
    Object.entries(cardCounts).map(([card, count]) => {
      const movedCount = movedByCard.get(Number(card)) ?? 0;
      return [card, isTrashing ? count - movedCount : count + movedCount];
    }),
  );
}

function changeLists(lists: Lists, change: Change): Lists {
  const { action, ids, trashed } = change;
  const { companies, chatCardCompanies } = lists;
  const patch = (list: Companies, part: Partial<ProspectCompany>) =>
    list.map((company) => (ids.has(company.id) ? { ...company, ...part } : company));
  const cardCounts = changeCardCounts(lists, change);
  if (action === 'trash')
    return {
      companies: companies.filter(({ id }) => !ids.has(id)),
      // Stays visible in the chat's list, where it can be restored.
      chatCardCompanies: patch(chatCardCompanies, { is_deleted: true }),
      cardCounts,
    };
  const restored = { is_deleted: false, deleted_at: null };
  return {
    companies: mergeCompaniesForIncrementalDisplay(
      companies,
      patch(
        trashed.filter(({ id }) => ids.has(id)),
        restored,
      ),
    ),
    chatCardCompanies: patch(chatCardCompanies, restored),
    cardCounts,
  };
}

/**
 * Moves companies into the recycle bin or back, updates the lists in memory and shows the result. Returns the ids
 * that are now in the target state, or null if the request failed.
 *
 * @param trashed the companies in the recycle bin; by default those of the chat's list
 */
export async function changeLifecycle(
  store: StoreApi<CustomerContextValue>,
  action: LifecycleAction,
  ids: readonly number[],
  trashed: Companies = store.getState().chatCardCompanies,
): Promise<ReadonlySet<number> | null> {
  const response = await updateProspectLifecycle(action, ids);
  const { failed, some, all } = WORDS[action];
  if (response.error !== undefined) {
    showGlobalErrorNotice(response, { fallback: failed });
    return null;
  }
  const { updated_ids, updated_count, failed_count } = response.data;
  const updatedIds = new Set(updated_ids);
  store.setState((state) => ({
    ...changeLists(state, { action, ids: updatedIds, trashed }),
    // Keeps companies selected that were added meanwhile or could not be moved; the notice only counts them.
    selectedCompanyIds: state.selectedCompanyIds.filter((id) => !updatedIds.has(id)),
  }));
  if (failed_count > 0) showGlobalToast(`${some} ${updated_count} 条，${failed_count} 条未处理`, 'warning');
  else showGlobalToast(all(updated_count), 'success');
  return updatedIds;
}
