import type { StoreApi } from 'zustand';
import { createStoreReading, type StoreReading } from '@/core/reading/store-reading';
import { saveFileFromArrayBuffer } from '@/platform/files';
import {
  batchBindProspectCompanyTags,
  getProspectCompanyDetail,
  markProspectCompanyAsRead,
  type ProspectListScope,
} from '../data/calls/companies';
import { exportProspectCompanies } from '../data/calls/export';
import { getProspectTags } from '../data/calls/tags';
import type { ProspectCompany } from '../data/company';
import { fetchAllProspectCompanies } from '../data/pages';
import type { ProspectTag } from '../data/tag';
import { activeCompanies, companiesOfCard, findCompany, isLongList, type Companies } from './company-lists';
import { createListLoader } from './list-loader';
import { isChangedSince, mergeCompaniesForIncrementalDisplay } from './merge';
import type { CustomerContextValue } from './store';

type Actions = Pick<
  CustomerContextValue,
  | 'refreshCompanies'
  | 'cancelCompaniesRefresh'
  | 'refreshSpecificCompany'
  | 'markCompanyAsRead'
  | 'batchAddTagsToCompanies'
  | 'exportSelectedCompanies'
  | 'refreshTags'
> & {
  /**
   * Reads both lists again after the pending load. A long main list that no screen shows is only read by
   * `refreshOutdatedMainList`.
   */
  refreshLists(isMainListShown: boolean): void;
  refreshOutdatedMainList(): void;
  /** Adds the companies that an answer has found for a chat card to the lists. */
  addFoundCompanies(cardId: number): void;
  /** Cancels all loads. */
  stop(): void;
};

const MAX_PARALLEL_REQUESTS = 6;
/** More companies than these are not read one by one: for thousands that would take minutes. */
const MAX_SINGLE_REQUESTS = 20;

function addTags(company: ProspectCompany, added: readonly ProspectTag[]): ProspectCompany {
  const tags = company.tags ?? [];
  const missing = added.filter(({ id }) => !tags.some((tag) => tag.id === id));
  return missing.length ? { ...company, tags: [...tags, ...missing] } : company;
}

export function createActions({ getState: get, setState: set }: StoreApi<CustomerContextValue>): Actions {
  const mainList = createListLoader({
    read: () => get().companies,
    write: ({ companies, load, isComplete }) =>
      set({
        companies,
        companiesBootstrapping: load === 'first-page',
        companiesLoadingMore: load === 'more-pages',
        companiesFailed: load === 'failed',
        companiesComplete: isComplete,
      }),
  });
  const cardList = createListLoader({
    read: () => get().chatCardCompanies,
    write: ({ companies, load, isComplete }) =>
      set(({ chatCardId, cardCounts }) => ({
        chatCardCompanies: companies,
        chatCardCompaniesBootstrapping: load === 'first-page',
        chatCardCompaniesLoadingMore: load === 'more-pages',
        chatCardCompaniesFailed: load === 'failed',
        chatCardCompaniesComplete: isComplete,
        ...(isComplete &&
          chatCardId !== null && {
            cardCounts: {
              ...cardCounts,
              [chatCardId]: activeCompanies(companiesOfCard(companies, chatCardId)).length,
            },
          }),
      })),
  });
  /** Undefined until the list of a card is loaded. */
  let cardScope: ProspectListScope | undefined;
  /** Companies have changed since the main list was read. */
  let isMainListOutdated = false;

  const tags = createStoreReading({
    read: () => getProspectTags(),
    outdatedByChangeOf: () => get().tags,
    show: (_status, answer) => answer && set({ tags: answer.data, areTagsRead: true, tagsFailed: false }),
  });

  /** One reading for each card, because an answer announces its card many times. */
  const foundReadings = new Map<number, StoreReading<ProspectCompany[], void>>();
  function createFoundReading(cardId: number) {
    let listAtRequest: Companies;
    return createStoreReading({
      read(_, signal) {
        listAtRequest = get().companies;
        return fetchAllProspectCompanies({ chat_card_id: cardId }, { signal });
      },
      // Changes made here during the request are merged company by company.
      show: (_, answer) =>
        answer &&
        set(({ companies, cardCounts }) => ({
          companies: mergeCompaniesForIncrementalDisplay(companies, answer.data, listAtRequest),
          cardCounts: { ...cardCounts, [cardId]: answer.data.length },
        })),
    });
  }

  /**
   * Reads companies one by one and merges them into the lists in one update. A company that changed here meanwhile is
   * newer than its response and is read again.
   */
  async function refreshEach(ids: readonly number[]): Promise<ProspectCompany[]> {
    const stateAtRequest = get();
    const responses: ProspectCompany[] = [];
    const queue = [...ids];
    const readNext = async () => {
      for (let id = queue.shift(); id !== undefined; id = queue.shift()) {
        const response = await getProspectCompanyDetail(id);
        if (response.error === undefined) responses.push(response.data);
        else console.error('refreshSpecificCompany failed:', response.error);
      }
    };
    await Promise.all(Array.from({ length: MAX_PARALLEL_REQUESTS }, readNext));

    const state = get();
    const isStale = ({ id }: ProspectCompany) =>
      isChangedSince(stateAtRequest.companies, state.companies, id) ||
      isChangedSince(stateAtRequest.chatCardCompanies, state.chatCardCompanies, id);
    const current = responses.filter((company) => !isStale(company));
    const staleIds = responses.filter(isStale).map(({ id }) => id);
    state.changeLists((companies) => mergeCompaniesForIncrementalDisplay(companies, current));
    return staleIds.length ? [...current, ...(await refreshEach(staleIds))] : current;
  }

  const actions: Actions = {
    refreshCompanies(scope = {}, { reset = false } = {}) {
      if (scope.chat_card_id === undefined)
        return mainList.load(scope, { isCleared: reset, showsStart: reset });
      const isOtherList = JSON.stringify(scope) !== JSON.stringify(cardScope);
      cardScope = scope;
      if (isOtherList) set({ chatCardId: scope.chat_card_id });
      return cardList.load(scope, { isCleared: isOtherList, showsStart: true });
    },
    cancelCompaniesRefresh: mainList.stop,
    refreshLists(isMainListShown) {
      isMainListOutdated = !isMainListShown && isLongList(get().companies);
      if (!isMainListOutdated) void mainList.refresh();
      if (cardScope) void cardList.refresh();
    },
    refreshOutdatedMainList() {
      if (!isMainListOutdated) return;
      isMainListOutdated = false;
      void mainList.refresh();
    },
    addFoundCompanies(cardId) {
      if (cardScope?.chat_card_id === cardId) void cardList.refresh();
      const reading = foundReadings.get(cardId) ?? createFoundReading(cardId);
      foundReadings.set(cardId, reading);
      void reading.refresh().then(async ({ error }) => {
        // Reading the whole list finds them too.
        if (error !== undefined) await mainList.refresh();
      });
    },
    stop() {
      for (const loader of [mainList, cardList, tags, ...foundReadings.values()]) loader.stop();
    },
    refreshSpecificCompany: async (id) => (await refreshEach([id]))[0] ?? null,
    async markCompanyAsRead(id) {
      if (findCompany(get(), id)?.is_read) return true;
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
      // Applied here because reading the companies again may fail.
      const added = get().tags.filter(({ id }) => company_tag_ids.includes(id));
      const changedIds = new Set(company_basic_ids);
      get().changeLists((companies) =>
        companies.map((company) => (changedIds.has(company.id) ? addTags(company, added) : company)),
      );
      // As if a screen showed the main list: it is outdated.
      if (company_basic_ids.length > MAX_SINGLE_REQUESTS) actions.refreshLists(true);
      else await refreshEach(company_basic_ids);
      return true;
    },
    async exportSelectedCompanies(ids) {
      if (!ids.length) return false;
      const response = await exportProspectCompanies(ids);
      if (response.error !== undefined) {
        console.error('exportSelectedCompanies failed:', response.error);
        return false;
      }
      const {
        data: arrayBuffer,
        contentType: mimeType,
        filename = 'prospect-companies.xlsx',
      } = response.data;
      return saveFileFromArrayBuffer({ arrayBuffer, filename, mimeType });
    },
    async refreshTags() {
      const { error } = await tags.restart();
      if (error !== undefined) set({ tagsFailed: true });
      return get().tags;
    },
  };
  return actions;
}
