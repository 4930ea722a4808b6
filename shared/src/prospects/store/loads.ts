import type { StoreApi } from 'zustand';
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
import { createListLoad } from './list-load';
import { isChangedSince, mergeCompaniesForIncrementalDisplay } from './merge';
import { activeCompanies, companiesOfCard, type Companies } from './by-id';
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
> & {
  /** The assistant has found companies: what is on show is read again, after what is under way. */
  refreshQuietly(): void;
  /** Ends all loads. */
  stop(): void;
};

/** Requests at a time, where one is needed for each company. */
const AT_A_TIME = 6;
const MOST_ONE_BY_ONE = 20;

function addTags(company: ProspectCompany, added: readonly ProspectTag[]): ProspectCompany {
  const tags = company.tags ?? [];
  const missing = added.filter(({ id }) => !tags.some((tag) => tag.id === id));
  return missing.length ? { ...company, tags: [...tags, ...missing] } : company;
}

export function createLoads({ getState: get, setState: set }: StoreApi<CustomerContextValue>): Loads {
  const main = createListLoad({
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
  const card = createListLoad({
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
  /** What the card's list was last asked for. */
  let cardScope: ProspectListScope | undefined;

  /**
   * Reads companies one by one and lays them into the lists in one update. What was changed here meanwhile is newer than its
   * answer, and is asked for again.
   */
  async function refreshAll(ids: readonly number[]): Promise<ProspectCompany[]> {
    const before = get();
    const found: ProspectCompany[] = [];
    const waiting = [...ids];
    const readOn = async () => {
      for (let id = waiting.shift(); id !== undefined; id = waiting.shift()) {
        const answer = await getProspectCompanyDetail(id);
        if (answer.error === undefined) found.push(answer.data);
        else console.error('refreshSpecificCompany failed:', answer.error);
      }
    };
    await Promise.all(Array.from({ length: AT_A_TIME }, readOn));

    const { companies, chatCardCompanies } = get();
    const isOld = ({ id }: ProspectCompany) =>
      isChangedSince(before.companies, companies, id) ||
      isChangedSince(before.chatCardCompanies, chatCardCompanies, id);
    const fresh = found.filter((company) => !isOld(company));
    const old = found.filter(isOld).map(({ id }) => id);
    set({
      companies: mergeCompaniesForIncrementalDisplay(companies, fresh),
      chatCardCompanies: mergeCompaniesForIncrementalDisplay(chatCardCompanies, fresh),
    });
    return old.length ? [...fresh, ...(await refreshAll(old))] : fresh;
  }

  const loads: Loads = {
    refreshCompanies(scope = {}, { reset = false } = {}) {
      if (scope.chat_card_id === undefined) return main.load(scope, { isEmpty: reset });
      const isOther = JSON.stringify(scope) !== JSON.stringify(cardScope);
      cardScope = scope;
      if (isOther) set({ chatCardId: scope.chat_card_id });
      return card.load(scope, { isEmpty: isOther, isBootstrapping: true });
    },
    cancelCompaniesRefresh: main.stop,
    refreshQuietly() {
      main.loadLater({});
      if (cardScope) card.loadLater(cardScope);
    },
    stop() {
      main.stop();
      card.stop();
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
      // They carry them now, whether or not they can be read again.
      const { tags, companies, chatCardCompanies } = get();
      const added = tags.filter(({ id }) => company_tag_ids.includes(id));
      const marked = new Set(company_basic_ids);
      const withTags = (list: Companies) =>
        list.map((company) => (marked.has(company.id) ? addTags(company, added) : company));
      set({ companies: withTags(companies), chatCardCompanies: withTags(chatCardCompanies) });
      // One request for each of thousands would take minutes: the lists are read as a whole then, and nobody waits.
      if (company_basic_ids.length > MOST_ONE_BY_ONE) loads.refreshQuietly();
      else await refreshAll(company_basic_ids);
      return true;
    },
    async exportSelectedCompanies(ids) {
      if (!ids.length) return false;
      const answer = await exportProspectCompanies(ids);
      if (answer.error !== undefined) {
        console.error('exportSelectedCompanies failed:', answer.error);
        return false;
      }
      const { data: arrayBuffer, contentType: mimeType, filename = 'prospect-companies.xlsx' } = answer.data;
      return saveFileFromArrayBuffer({ arrayBuffer, filename, mimeType });
    },
    async refreshTags() {
      const answer = await getProspectTags();
      if (answer.error === undefined) set({ tags: answer.data });
      else console.error('refreshTags failed:', answer.error);
      return get().tags;
    },
  };
  return loads;
}
