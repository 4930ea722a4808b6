import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { applyChange, type Change } from '@/platform/change';
import { subscribeCrossPlatformEvents } from '@/platform/events';
import type { Saved } from '@/platform/files';
import { onFirstUse } from '@/platform/on-first-use';
import type { ProspectListScope } from '../data/calls/companies';
import type { ProspectCompany } from '../data/company';
import type { ProspectTag } from '../data/tag';
import type { CompanyListSortMode } from '../rules/sort';
import type { Companies } from './by-id';

type ChatId = number | string;

/** The companies that one answer found, as the prospect page shows them. */
export interface SelectedChatCard {
  chatCardId: number;
  chatId: ChatId;
  name: string;
}

/**
 * The customer store: the user's prospects, unfiltered and unsorted. Read it through a selector; `use-company.ts` has
 * those for one company.
 */
export interface CustomerContextValue {
  companies: Companies;
  setCompanies(change: Change<Companies>): void;
  /** Nothing to show yet: the first page is on its way. */
  companiesBootstrapping: boolean;
  companiesLoadingMore: boolean;
  /** The last load broke off; what had come stays. */
  companiesFailed: boolean;
  /** Every page has come at least once: nothing is missing but what is new. */
  companiesComplete: boolean;

  /** The companies of the chat card that was loaded last, among others: take those of `companiesOfCard`. */
  chatCardCompanies: Companies;
  /** Which card that is. */
  chatCardId: number | null;
  setChatCardCompanies(change: Change<Companies>): void;
  chatCardCompaniesBootstrapping: boolean;
  chatCardCompaniesLoadingMore: boolean;
  chatCardCompaniesFailed: boolean;

  /**
   * Loads the list of a chat card, if the query names one, else the main list, in place of a load that is under way.
   * `reset` begins with an empty one. Gives the list as it then is, also after a failure. What is changed here meanwhile
   * stays as it was changed.
   */
  refreshCompanies(query?: ProspectListScope, options?: { reset?: boolean }): Promise<Companies>;
  cancelCompaniesRefresh(): void;
  /**
   * The company as the service has it now, put into every list; null when it could not be read. One from the recycle
   * bin comes too: lists show `activeCompanies`.
   */
  refreshSpecificCompany(id: number): Promise<ProspectCompany | null>;
  /** Writes what a request has changed into every list that holds the company. */
  patchCompany(id: number, part: Partial<ProspectCompany>): void;
  markCompanyAsRead(id: number): Promise<boolean>;
  batchAddTagsToCompanies(companyIds: readonly number[], tagIds: readonly number[]): Promise<boolean>;
  exportSelectedCompanies(companyIds: readonly number[]): Promise<Saved>;

  /** Without deleted ones. */
  tags: readonly ProspectTag[];
  setTags(tags: readonly ProspectTag[]): void;
  refreshTags(): Promise<readonly ProspectTag[]>;

  /** In the order in which they were ticked. Rows ask `useIsSelected`. */
  selectedCompanyIds: readonly number[];
  setSelectedCompanyIds(ids: readonly number[]): void;
  clearSelectedCompanies(): void;
  toggleCompanySelected(id: number): void;
  /** Ticks all of these, or none when all are ticked. Without ids: the main list. */
  toggleSelectAll(ids?: readonly number[]): void;
  isCompanySelected(id: number): boolean;

  selectedCompanyId: number | null;
  setSelectedCompanyId(id: number | null): void;
  selectedChatCard: SelectedChatCard | null;
  setSelectedChatCard(card: SelectedChatCard | null): void;
  /** The chat from which the open profile was reached. */
  companyDetailChatId: ChatId | null;
  setCompanyDetailChatId(chatId: ChatId | null): void;
  openCompanyDetailFromChat(companyId: number, chatId: ChatId): void;
  companyListSortMode: CompanyListSortMode;
  setCompanyListSortMode(mode: CompanyListSortMode): void;

  /** How many companies each card had found when its list was last read. */
  cardCounts: Readonly<Record<number, number>>;
}

/** Changes one company; a list that does not hold it stays the very same. */
const mapCompanyInList = (
  companies: Companies,
  id: number,
  change: (company: ProspectCompany) => ProspectCompany,
): Companies =>
  companies.some((company) => company.id === id)
    ? companies.map((company) => (company.id === id ? change(company) : company))
    : companies;

const customers = defineAccountStore<CustomerContextValue>(
  'a CustomerProvider',
  'useCustomerContext',
  (auth) => {
    const loads = onFirstUse(async () => (await import('./loads')).createLoads(store));
    const stop = () => void loads().then((work) => work.stop());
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

      refreshCompanies: async (...asked) => (await loads()).refreshCompanies(...asked),
      cancelCompaniesRefresh: () => void loads().then((work) => work.cancelCompaniesRefresh()),
      refreshSpecificCompany: async (id) => (await loads()).refreshSpecificCompany(id),
      patchCompany(id, part) {
        const patched = (list: Companies) =>
          mapCompanyInList(list, id, (company) => ({ ...company, ...part }));
        const { companies, chatCardCompanies } = get();
        set({ companies: patched(companies), chatCardCompanies: patched(chatCardCompanies) });
      },
      markCompanyAsRead: async (id) => (await loads()).markCompanyAsRead(id),
      batchAddTagsToCompanies: async (...asked) => (await loads()).batchAddTagsToCompanies(...asked),
      exportSelectedCompanies: async (ids) => (await loads()).exportSelectedCompanies(ids),

      tags: [],
      setTags: (tags) => set({ tags }),
      refreshTags: async () => (await loads()).refreshTags(),

      selectedCompanyIds: [],
      setSelectedCompanyIds: (selectedCompanyIds) => set({ selectedCompanyIds }),
      clearSelectedCompanies: () => set({ selectedCompanyIds: [] }),
      toggleCompanySelected: (id) =>
        set(({ selectedCompanyIds: ids }) => ({
          selectedCompanyIds: ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id],
        })),
      toggleSelectAll(ids) {
        const { selectedCompanyIds, companies } = get();
        const target = new Set(
          ids?.length ? ids : companies.filter(({ is_deleted }) => !is_deleted).map(({ id }) => id),
        );
        const others = selectedCompanyIds.filter((id) => !target.has(id));
        const isAll = others.length + target.size === selectedCompanyIds.length;
        set({ selectedCompanyIds: isAll ? others : [...new Set([...selectedCompanyIds, ...target])] });
      },
      isCompanySelected: (id) => get().selectedCompanyIds.includes(id),

      selectedCompanyId: null,
      setSelectedCompanyId: (selectedCompanyId) => set({ selectedCompanyId }),
      selectedChatCard: null,
      setSelectedChatCard: (selectedChatCard) => set({ selectedChatCard }),
      companyDetailChatId: null,
      setCompanyDetailChatId: (companyDetailChatId) => set({ companyDetailChatId }),
      openCompanyDetailFromChat: (selectedCompanyId, companyDetailChatId) =>
        set({ selectedCompanyId, companyDetailChatId }),
      companyListSortMode: 'discover_desc',
      setCompanyListSortMode: (companyListSortMode) => set({ companyListSortMode }),

      cardCounts: {},
    }));
    return {
      store,
      async load() {
        const { refreshCompanies, refreshTags, companies } = store.getState();
        // After a failure, or when a lost session has come back, the old list stays on the screen.
        const isFirst = !companies.length;
        if (isFirst) store.setState({ companiesBootstrapping: true });
        await Promise.all([refreshCompanies(undefined, { reset: isFirst }), refreshTags()]);
        return !store.getState().companiesFailed;
      },
      follow() {
        const stops = [
          subscribeCrossPlatformEvents({
            'customer:refreshCompanies': () => {
              if (auth.getState().isAuthenticated) void loads().then((work) => work.refreshQuietly());
            },
            'customer:refreshCompanyBasic': ({ id }) => void store.getState().refreshSpecificCompany(id),
            'customer:cancelCompaniesRefresh': () => store.getState().cancelCompaniesRefresh(),
          }),
          // The next page of a load would ask a guest to sign in.
          auth.subscribe((now, before) => {
            if (before.isAuthenticated && !now.isAuthenticated) stop();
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
/** The store itself, for reading inside callbacks without redrawing. */
export const useCustomerStore = customers.useStoreApi;
/** The store itself, or nothing outside its provider. */
export const useOptionalCustomerStore = customers.useOptionalStoreApi;
