import type { StoreApi } from 'zustand';
import { latestRun } from '@/platform/latest-run';
import {
  batchBindProspectCompanyTags,
  getProspectCompanyDetail,
  markProspectCompanyAsRead,
  type ProspectListScope,
} from '../data/calls/companies';
import { getProspectTags } from '../data/calls/tags';
import { fetchAllProspectCompanies, fetchProspectCompaniesIncremental } from '../data/pages';
import {
  mapCompanyInList,
  mergeCompaniesForIncrementalDisplay,
  mergeCompanyWithPrevious,
  reconcileCompaniesWithPrevious,
  upsertCompanyInList,
  type Companies,
} from './merge';
import type { CustomerContextValue } from './store';

type Loads = Pick<
  CustomerContextValue,
  | 'refreshCompanies'
  | 'cancelCompaniesRefresh'
  | 'refreshSpecificCompany'
  | 'markCompanyAsRead'
  | 'batchAddTagsToCompanies'
  | 'exportSelectedCompanies'
  | 'refreshTags'
> & { loadCardList(cardId: number): Promise<void> };

interface ListState {
  companies: Companies;
  bootstrapping: boolean;
  loadingMore: boolean;
  failed: boolean;
}

export function createLoads({ getState: get, setState: set }: StoreApi<CustomerContextValue>): Loads {
  const main = {
    next: latestRun(),
    read: () => get().companies,
    write: ({ companies, bootstrapping, loadingMore, failed }: ListState) =>
      set({
        companies,
        companiesBootstrapping: bootstrapping,
        companiesLoadingMore: loadingMore,
        companiesFailed: failed,
      }),
  };
  const card = {
    next: latestRun(),
    read: () => get().chatCardCompanies,
    write: ({ companies, bootstrapping, loadingMore, failed }: ListState) =>
      set({
        chatCardCompanies: companies,
        chatCardCompaniesBootstrapping: bootstrapping,
        chatCardCompaniesLoadingMore: loadingMore,
        chatCardCompaniesFailed: failed,
      }),
  };
  const idle = { bootstrapping: false, loadingMore: false, failed: false };
  let cardScope = '';
  /** The newest load of each list of a chat card. */
  const newest = new Map<number, symbol>();

  async function load(scope: ProspectListScope, reset: boolean): Promise<Companies> {
    const isCard = scope.chat_card_id !== undefined;
    const list = isCard ? card : main;
    const isCurrent = list.next();
    const isOther = isCard && JSON.stringify(scope) !== cardScope;
    if (isCard) cardScope = JSON.stringify(scope);
    const isFresh = reset || isOther;
    list.write({ ...idle, companies: isFresh ? [] : list.read(), bootstrapping: isFresh || isCard });
    const { companies: items, failure } = await fetchProspectCompaniesIncremental(scope, ({ pageData }) => {
      if (isCurrent())
        list.write({
          ...idle,
          companies: mergeCompaniesForIncrementalDisplay(list.read(), pageData),
          loadingMore: true,
        });
    });
    if (!isCurrent()) return list.read();
    list.write({
      ...idle,
      companies: failure ? list.read() : reconcileCompaniesWithPrevious(list.read(), items),
      failed: failure !== undefined,
    });
    if (failure) console.error('refreshCompanies failed:', failure.error);
    return list.read();
  }

  async function refreshSpecificCompany(id: number) {
    const answer = await getProspectCompanyDetail(id);
    if (answer.error !== undefined) {
      console.error('refreshSpecificCompany failed:', answer.error);
      return null;
    }
    const company = answer.data;
    const { companies, chatCardCompanies, cardLists } = get();
    const laidOver = (list: Companies) =>
      mapCompanyInList(list, id, (known) => mergeCompanyWithPrevious(known, company));
    set({
      companies: upsertCompanyInList(companies, company),
      chatCardCompanies: upsertCompanyInList(chatCardCompanies, company),
      cardLists: Object.fromEntries(
        Object.entries(cardLists).map(([cardId, list]) => [
          cardId,
          { ...list, companies: laidOver(list.companies) },
        ]),
      ),
    });
    return company;
  }

  return {
    refreshCompanies: (scope = {}, { reset = false } = {}) => load(scope, reset),
    cancelCompaniesRefresh() {
      main.next();
      main.write({ ...idle, companies: main.read() });
    },
    refreshSpecificCompany,
    async markCompanyAsRead(id) {
      const { companies, chatCardCompanies } = get();
      if ([...companies, ...chatCardCompanies].find((company) => company.id === id)?.is_read) return true;
      const { error } = await markProspectCompanyAsRead(id);
      if (error !== undefined) {
        console.error('markCompanyAsRead failed:', error);
        return false;
      }
      get().patchCompany(id, { is_read: true });
      return true;
    },
    async batchAddTagsToCompanies(company_basic_ids, company_tag_ids) {
      if (!company_basic_ids.length || !company_tag_ids.length) return false;
      const { error } = await batchBindProspectCompanyTags({ company_basic_ids, company_tag_ids });
      if (error !== undefined) {
        console.error('batchAddTagsToCompanies failed:', error);
        return false;
      }
      await Promise.all(company_basic_ids.map(refreshSpecificCompany));
      return true;
    },
    exportSelectedCompanies() {
      // The call that fetches a spreadsheet is still to come; until then every export fails, and says so.
      console.error('exportSelectedCompanies failed: no spreadsheet can be fetched yet');
      return Promise.resolve(false);
    },
    async refreshTags() {
      const answer = await getProspectTags();
      if (answer.error === undefined) set({ tags: answer.data });
      else console.error('refreshTags failed:', answer.error);
      return get().tags;
    },
    async loadCardList(cardId) {
      const mine = Symbol('load');
      newest.set(cardId, mine);
      const answer = await fetchAllProspectCompanies({
        chat_card_id: cardId,
        lifecycle: 'all',
      });
      const { cardLists, cardCounts } = get();
      const list = cardLists[cardId];
      // A list that was forgotten meanwhile stays so.
      if (newest.get(cardId) !== mine || !list) return;
      const companies = answer.error === undefined ? answer.data : undefined;
      set({
        cardLists: {
          ...cardLists,
          [cardId]: companies
            ? { phase: 'ready', companies }
            : { phase: 'failed', companies: list.companies },
        },
        ...(companies && { cardCounts: { ...cardCounts, [cardId]: companies.length } }),
      });
    },
  };
}
