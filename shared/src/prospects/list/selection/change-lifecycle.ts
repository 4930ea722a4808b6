import type { StoreApi } from 'zustand';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { updateProspectLifecycle } from '../../data/calls/companies';
import type { ProspectCompany } from '../../data/company';
import { companiesById, countByCard } from '../../store/by-id';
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

function countedAnew(
  cardCounts: CustomerContextValue['cardCounts'],
  moved: readonly ProspectCompany[],
  way: 1 | -1,
): CustomerContextValue['cardCounts'] {
  const found = countByCard(moved);
  return Object.fromEntries(
    Object.entries(cardCounts).map(([card, count]) => [card, count + way * (found.get(Number(card)) ?? 0)]),
  );
}

/**
 * Moves companies into the recycle bin or back, corrects every list in memory and tells the user. Gives those that are now
 * where they were to go; nothing when that could not be asked for.
 *
 * @param thrown where those in the bin are known from: the main list has forgotten them, and may not be read anew
 */
export async function changeLifecycle(
  store: StoreApi<CustomerContextValue>,
  kind: Kind,
  ids: readonly number[],
  thrown: readonly ProspectCompany[] = store.getState().chatCardCompanies,
): Promise<ReadonlySet<number> | null> {
  const answer = await updateProspectLifecycle(kind, ids);
  const { failed, some, all } = WORDS[kind];
  if (answer.error !== undefined) {
    showGlobalErrorNotice(answer, { fallback: failed });
    return null;
  }
  const { updated_ids, updated_count, failed_count } = answer.data;
  const updated = new Set(updated_ids);
  const mark = (part: Partial<ProspectCompany>) => (companies: readonly ProspectCompany[]) =>
    companies.map((company) => (updated.has(company.id) ? { ...company, ...part } : company));
  const { companies: listed, chatCardCompanies, ...state } = store.getState();
  const { setCompanies, setChatCardCompanies, selectedCompanyIds, setSelectedCompanyIds } = state;
  const known = [...companiesById([...thrown, ...chatCardCompanies, ...listed]).values()];
  const moved = mark({ is_deleted: false })(known.filter(({ id }) => updated.has(id)));
  // A chat tells how many companies it has found, and reads them only when they are opened.
  store.setState(({ cardCounts }) => ({
    cardCounts: countedAnew(cardCounts, moved, kind === 'trash' ? -1 : 1),
  }));
  if (kind === 'trash') {
    setCompanies((companies) => companies.filter(({ id }) => !updated.has(id)));
    // Beside the chat it stays in sight, and can be brought back.
    setChatCardCompanies(mark({ is_deleted: true }));
  } else {
    const back = mark({ is_deleted: false, deleted_at: null });
    setCompanies((companies) =>
      mergeCompaniesForIncrementalDisplay(back(companies), back(thrown.filter(({ id }) => updated.has(id)))),
    );
    setChatCardCompanies(back);
  }
  // Others may have been ticked meanwhile, and those that could not be moved stay ticked: the notice only counts them.
  setSelectedCompanyIds(selectedCompanyIds.filter((id) => !updated.has(id)));
  if (failed_count > 0) showGlobalToast(`${some} ${updated_count} 条，${failed_count} 条未处理`, 'warning');
  else showGlobalToast(all(updated_count), 'success');
  return updated;
}
