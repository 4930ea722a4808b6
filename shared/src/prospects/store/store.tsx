import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { accountActions } from '@/core/auth/account-actions';
import type { ChatId } from '@/conversation/types';
import { applyChange, type Change } from '@/platform/change';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import type { Saved } from '@/platform/files';
import { onceFor } from '@/platform/once-for';
import type { ProspectListScope } from '../data/calls/companies';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import type { CompanyListSortMode } from '../rules/sort';
import type { Companies } from './company-lists';

/** The chat card whose companies are open as a page. */
export interface SelectedChatCard {
  chatCardId: number;
  chatId: ChatId;
  name: string;
}

/**
 * The user's prospects, unfiltered and unsorted. Read them through a selector; `use-company.ts` has selectors for
 * individual companies.
 */
export interface CustomerContextValue {
  companies: Companies;
  setCompanies(change: Change<Companies>): void;
  /** The first page is awaited; false while a list with companies is read again. */
  companiesBootstrapping: boolean;
  companiesLoadingMore: boolean;
  /** The last load failed; companies loaded before it stay. */
  companiesFailed: boolean;
  /** All pages were loaded at least once: only new companies can be missing. */
  companiesComplete: boolean;

  /** The list of the chat card loaded last, and companies opened from elsewhere; filter with `companiesOfCard`. */
  chatCardCompanies: Companies;
  /** The chat card loaded last. */
  chatCardId: number | null;
  setChatCardCompanies(change: Change<Companies>): void;
  chatCardCompaniesBootstrapping: boolean;
  chatCardCompaniesLoadingMore: boolean;
  chatCardCompaniesFailed: boolean;
  chatCardCompaniesComplete: boolean;

  /**
   * Loads the list of the query's chat card, or the main list, cancelling a pending load. `reset` clears the list
   * first. Returns the resulting list, also after a failure. Local changes made meanwhile are kept.
   */
  refreshCompanies(query?: ProspectListScope, options?: { reset?: boolean }): Promise<Companies>;
  /** Keeps the main list up to date while a screen shows it; returns a function that ends this. */
  watchCompanies(): () => void;
  cancelCompaniesRefresh(): void;
  /**
   * Reads a company and updates it in every list; null if reading failed. The company may be deleted: lists render
   * `activeCompanies`.
   */
  refreshSpecificCompany(id: number): Promise<ProspectCompany | null>;
  /** Applies a change to both lists. */
  changeLists(change: (companies: Companies) => Companies): void;
  /** Changes a company in both lists. */
  patchCompany(id: number, part: Partial<ProspectCompany>): void;
  markCompanyAsRead(id: number): Promise<boolean>;
  batchAddTagsToCompanies(companyIds: readonly number[], tagIds: readonly number[]): Promise<boolean>;
  exportSelectedCompanies(companyIds: readonly number[]): Promise<Saved>;

  /** Excludes deleted tags. */
  tags: readonly ProspectTag[];
  /** The tags were read at least once. Only then does an empty list mean that there are none. */
  areTagsRead: boolean;
  /** The last attempt to read them failed. */
  tagsFailed: boolean;
  setTags(tags: readonly ProspectTag[]): void;
  refreshTags(): Promise<readonly ProspectTag[]>;

  /** In the order of selection. Rows use `useIsSelected`. */
  selectedCompanyIds: readonly number[];
  setSelectedCompanyIds(ids: readonly number[]): void;
  clearSelectedCompanies(): void;
  toggleCompanySelected(id: number): void;
  /**
   * Selects all of these companies, or none if all are selected; by default those of the main list. Returns false if the
   * limit was exceeded.
   */
  toggleSelectAll(ids?: readonly number[], limit?: number | null): boolean;
  isCompanySelected(id: number): boolean;

  /** The company that is open as a phone page. */
  selectedCompanyId: number | null;
  setSelectedCompanyId(id: number | null): void;
  /** The chat whose results it shows. */
  companyDetailChatId: ChatId | null;
  setCompanyDetailChatId(chatId: ChatId | null): void;
  openCompanyDetailFromChat(companyId: number, chatId: ChatId | null): void;
  selectedChatCard: SelectedChatCard | null;
  setSelectedChatCard(card: SelectedChatCard | null): void;
  companyListSortMode: CompanyListSortMode;
  setCompanyListSortMode(mode: CompanyListSortMode): void;

  /** The number of companies of each chat card when its list was last read. */
  cardCounts: Readonly<Record<number, number>>;
}

const DEFAULT_COMPANY_LIST_SORT_MODE: CompanyListSortMode = 'discover_desc';

const idSet = onceFor((ids: readonly number[]) => new Set(ids));

/** Returns the same list if it does not contain the company. */
const mapCompanyInList = (
  companies: Companies,
  changedId: number,
  part: Partial<ProspectCompany>,
): Companies =>
  companies.some(({ id }) => id === changedId)
    ? companies.map((company) => (company.id === changedId ? { ...company, ...part } : company))
    : companies;

const customers = defineAccountStore<CustomerContextValue>(
  'a CustomerProvider',
  'useCustomerContext',
  (auth) => {
    const loadActions = accountActions(async () => (await import('./actions')).createActions(store));
    const stop = () => void loadActions().then((actions) => actions.stop());
    let watchers = 0;
    const store: StoreApi<CustomerContextValue> = createStore((set, get) => ({
      companies: [],
      setCompanies: (change) => set(({ companies }) => ({ companies: applyChange(change, companies) })),
      companiesBootstrapping: auth.getState().isAuthenticated,
      companiesLoadingMore: false,
      companiesFailed: false,
      companiesComplete: false,
      chatCardCompanies: [],
      chatCardId: null,
      setChatCardCompanies: (change) =>
        set(({ chatCardCompanies }) => ({ chatCardCompanies: applyChange(change, chatCardCompanies) })),
      chatCardCompaniesBootstrapping: false,
      chatCardCompaniesLoadingMore: false,
      chatCardCompaniesFailed: false,
      chatCardCompaniesComplete: false,

      refreshCompanies: async (...args) => (await loadActions()).refreshCompanies(...args),
      watchCompanies() {
        watchers += 1;
        void loadActions().then((actions) => actions.refreshOutdatedMainList());
        return () => void (watchers -= 1);
      },
      cancelCompaniesRefresh: () => void loadActions().then((actions) => actions.cancelCompaniesRefresh()),
      refreshSpecificCompany: async (id) => (await loadActions()).refreshSpecificCompany(id),
      changeLists(change) {
        get().setCompanies(change);
        get().setChatCardCompanies(change);
      },
      patchCompany: (id, part) => get().changeLists((companies) => mapCompanyInList(companies, id, part)),
      markCompanyAsRead: async (id) => (await loadActions()).markCompanyAsRead(id),
      batchAddTagsToCompanies: async (...args) => (await loadActions()).batchAddTagsToCompanies(...args),
      exportSelectedCompanies: async (ids) => (await loadActions()).exportSelectedCompanies(ids),

      tags: [],
      areTagsRead: false,
      tagsFailed: false,
      setTags: (tags) => set({ tags }),
      refreshTags: async () => (await loadActions()).refreshTags(),

      selectedCompanyIds: [],
      setSelectedCompanyIds: (selectedCompanyIds) => set({ selectedCompanyIds }),
      clearSelectedCompanies: () => set({ selectedCompanyIds: [] }),
      toggleCompanySelected: (id) =>
        set(({ selectedCompanyIds: ids }) => ({
          selectedCompanyIds: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id],
        })),
      toggleSelectAll(ids, limit) {
        const { companies, selectedCompanyIds: selected, isCompanySelected } = get();
        const candidates = ids ?? companies.filter(({ is_deleted }) => !is_deleted).map(({ id }) => id);
        const missing = candidates.filter((id) => !isCompanySelected(id));
        const room = Math.max((limit ?? Infinity) - selected.length, 0);
        set({
          selectedCompanyIds: missing.length
            ? [...selected, ...missing.slice(0, room)]
            : selected.filter((id) => !idSet(candidates).has(id)),
        });
        return missing.length <= room;
      },
      isCompanySelected: (id) => idSet(get().selectedCompanyIds).has(id),

      selectedCompanyId: null,
      setSelectedCompanyId: (selectedCompanyId) => set({ selectedCompanyId }),
      companyDetailChatId: null,
      setCompanyDetailChatId: (companyDetailChatId) => set({ companyDetailChatId }),
      openCompanyDetailFromChat: (selectedCompanyId, companyDetailChatId) =>
        set({ selectedCompanyId, companyDetailChatId }),
      selectedChatCard: null,
      setSelectedChatCard: (selectedChatCard) => set({ selectedChatCard }),
      companyListSortMode: DEFAULT_COMPANY_LIST_SORT_MODE,
      setCompanyListSortMode: (companyListSortMode) => set({ companyListSortMode }),

      cardCounts: {},
    }));
    return {
      store,
      async load() {
        const { refreshCompanies, refreshTags, companies } = store.getState();
        // After a failure or a restored session, the old list stays visible.
        const isFirst = !companies.length;
        if (isFirst) store.setState({ companiesBootstrapping: true, companiesFailed: false });
        await Promise.all([refreshCompanies(undefined, { reset: isFirst }), refreshTags()]);
        return !store.getState().companiesFailed;
      },
      follow() {
        const stops = [
          subscribeCrossPlatformEvents({
            'customer:refreshCompanies': (change) => {
              if (!auth.getState().isAuthenticated) return;
              void loadActions().then((actions) => {
                if (change?.chatCardId === undefined) actions.refreshLists(watchers > 0);
                else actions.addFoundCompanies(change.chatCardId);
              });
            },
            'customer:refreshCompanyBasic': ({ id }) => void store.getState().refreshSpecificCompany(id),
            'customer:cancelCompaniesRefresh': () => store.getState().cancelCompaniesRefresh(),
          }),
          // After the session is lost, the next request of a load would open the sign-in form again.
          auth.subscribe((state, previous) => {
            if (previous.isAuthenticated && !state.isAuthenticated) stop();
          }),
          stop,
        ];
        return () => stops.forEach((end) => end());
      },
    };
  },
);
export const CustomerProvider = customers.Provider;
export const useCustomerContext = customers.useContext;
/** The store itself, for reading in callbacks without rendering. */
export const useCustomerStore = customers.useStoreApi;
/** The store itself, or undefined outside its provider. */
export const useOptionalCustomerStore = customers.useOptionalStoreApi;
