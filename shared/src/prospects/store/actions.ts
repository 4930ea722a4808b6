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
import type { ProspectTag } from '../data/tag';
import { fetchAllProspectCompanies } from '../data/pages';
import { createListLoader } from './list-loader';
import { isChangedSince, mergeCompaniesForIncrementalDisplay } from './merge';
import { activeCompanies, companiesOfCard, isLongList, type Companies } from './by-id';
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
  /** Reads the lists again after the pending load. A long main list that no screen shows waits until one does. */
  refreshInBackground(isShown: boolean): void;
  /** Reads the main list if it waits for that. */
  updateMainList(): void;
  /** Adds the companies that an answer has found to the lists. */
  addFoundCompanies(cardId: number): void;
  /** Cancels all loads. */
  stop(): void;
};

/** Parallel requests, if each company needs its own. */
const MAX_PARALLEL_REQUESTS = 6;
const MAX_SINGLE_REQUESTS = 20;

function addTags(company: ProspectCompany, added: readonly ProspectTag[]): ProspectCompany {
  const tags = company.tags ?? [];
  const missing = added.filter(({ id }) => !tags.some((tag) => tag.id === id));
  return missing.length ? { ...company, tags: [...tags, ...missing] } : company;
}

export function createActions({ getState: get, setState: set }: StoreApi<CustomerContextValue>): Actions {
  const main = createListLoader({
    read: () => get().companies,
    write: ({ companies, bootstrapping, loadingMore, failed, complete }) =>
      set({
        companies,
        companiesComplete: complete,
        companiesBootstrapping: bootstrapping,
        companiesLoadingMore: loadingMore,
        companiesFailed: failed,
      }),
  });
  const card = createListLoader({
    read: () => get().chatCardCompanies,
    write: ({ companies, bootstrapping, loadingMore, failed, complete }) =>
      set(({ chatCardId, cardCounts }) => ({
        chatCardCompanies: companies,
        chatCardCompaniesBootstrapping: bootstrapping,
        chatCardCompaniesLoadingMore: loadingMore,
        chatCardCompaniesFailed: failed,
        ...(complete &&
          chatCardId !== null && {
            cardCounts: {
              ...cardCounts,
              [chatCardId]: activeCompanies(companiesOfCard(companies, chatCardId)).length,
            },
          }),
      })),
  });
  const tags = createStoreReading({
    read: () => getProspectTags(),
    current: () => get().tags,
    show: (_status, answer) => answer && set({ tags: answer.data, areTagsRead: true, tagsFailed: false }),
  });
  /** The scope of the card's current list. */
  let cardScope: ProspectListScope | undefined;
  /** Companies have changed since the main list was read. */
  let isOutdated = false;
  /** One reading for each card: an answer announces its card many times. */
  const found = new Map<number, StoreReading<ProspectCompany[], void>>();
  function createFoundReading(cardId: number) {
    let listAtRequest: Companies;
    return createStoreReading({
      read(_, signal) {
        listAtRequest = get().companies;
        return fetchAllProspectCompanies({ chat_card_id: cardId }, { signal });
      },
      // Changes made here during the request are merged company by company.
      current: () => null,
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
  async function refreshAll(ids: readonly number[]): Promise<ProspectCompany[]> {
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

    const { companies, chatCardCompanies } = get();
    const isStale = ({ id }: ProspectCompany) =>
      isChangedSince(stateAtRequest.companies, companies, id) ||
      isChangedSince(stateAtRequest.chatCardCompanies, chatCardCompanies, id);
    const current = responses.filter((company) => !isStale(company));
    const staleIds = responses.filter(isStale).map(({ id }) => id);
    set({
      companies: mergeCompaniesForIncrementalDisplay(companies, current),
      chatCardCompanies: mergeCompaniesForIncrementalDisplay(chatCardCompanies, current),
    });
    return staleIds.length ? [...current, ...(await refreshAll(staleIds))] : current;
  }

  const actions: Actions = {
    refreshCompanies(scope = {}, { reset = false } = {}) {
      if (scope.chat_card_id === undefined) return main.load(scope, { isEmpty: reset });
      const isOther = JSON.stringify(scope) !== JSON.stringify(cardScope);
      cardScope = scope;
      if (isOther) set({ chatCardId: scope.chat_card_id });
      return card.load(scope, { isEmpty: isOther, isBootstrapping: true });
    },
    cancelCompaniesRefresh: main.stop,
    refreshInBackground(isShown) {
      isOutdated = !isShown && isLongList(get().companies);
      if (!isOutdated) void main.refresh();
      if (cardScope) void card.refresh();
    },
    updateMainList() {
      if (isOutdated) actions.refreshInBackground(true);
    },
    addFoundCompanies(cardId) {
      if (cardScope?.chat_card_id === cardId) void card.refresh();
      const reading = found.get(cardId) ?? createFoundReading(cardId);
      found.set(cardId, reading);
      void reading.refresh().then(async ({ error }) => {
        if (error !== undefined) await main.refresh();
      });
    },
    stop() {
      found.forEach((reading) => reading.stop());
      main.stop();
      card.stop();
      tags.stop();
    },
    refreshSpecificCompany: async (id) => (await refreshAll([id]))[0] ?? null,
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
      // Applied here because reading the companies again may fail.
      const { tags: known, companies, chatCardCompanies } = get();
      const added = known.filter(({ id }) => company_tag_ids.includes(id));
      const marked = new Set(company_basic_ids);
      const withTags = (list: Companies) =>
        list.map((company) => (marked.has(company.id) ? addTags(company, added) : company));
      set({ companies: withTags(companies), chatCardCompanies: withTags(chatCardCompanies) });
      // A request for each of thousands of companies would take minutes, so the whole lists are refreshed in the
      // background.
      if (company_basic_ids.length > MAX_SINGLE_REQUESTS) actions.refreshInBackground(true);
      else await refreshAll(company_basic_ids);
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
