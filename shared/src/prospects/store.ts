import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';
import { readCardCompanies, readCompany } from './api';
import type { ProspectCompany } from './company';

/** One list of prospects that an answer produced. A failed load keeps what was there. */
export interface CardList {
  phase: 'loading' | 'ready' | 'failed';
  companies: readonly ProspectCompany[];
}

/** The customer store: the user's prospect companies. */
export interface CustomerState {
  loading: boolean;
  /** By the id of the list's card. */
  cardLists: Readonly<Record<number, CardList>>;
  /** How many companies each list held when it was last read; known also once the list is forgotten. */
  cardCounts: Readonly<Record<number, number>>;
  refreshCardList(cardId: number): Promise<void>;
  /** Forgets every list but this one: the chats that found them are left, and they are read again on return. */
  keepOnlyCardList(cardId: number | undefined): void;
  /** The company as the service has it now, put into every list that holds it; null when it could not be read. */
  refreshSpecificCompany(id: number): Promise<ProspectCompany | null>;
}

const store = defineSimpleStore('a CustomerProvider', 'useCustomerContext', () => {
  const newest = new Map<number, symbol>();
  return createStore<CustomerState>((set, get) => {
    const put = (cardId: number, list: CardList) =>
      set({ cardLists: { ...get().cardLists, [cardId]: list } });
    const known = (cardId: number) => get().cardLists[cardId]?.companies ?? [];
    return {
      loading: false,
      cardLists: {},
      cardCounts: {},
      async refreshCardList(cardId) {
        const mine = Symbol('load');
        newest.set(cardId, mine);
        put(cardId, { phase: 'loading', companies: known(cardId) });
        const companies = await readCardCompanies(cardId);
        if (newest.get(cardId) !== mine) return;
        put(cardId, { phase: companies ? 'ready' : 'failed', companies: companies ?? known(cardId) });
        if (companies) set({ cardCounts: { ...get().cardCounts, [cardId]: companies.length } });
      },
      keepOnlyCardList(cardId) {
        const kept = cardId === undefined ? undefined : get().cardLists[cardId];
        for (const id of newest.keys()) if (id !== cardId) newest.delete(id);
        set({ cardLists: cardId !== undefined && kept ? { [cardId]: kept } : {} });
      },
      async refreshSpecificCompany(id) {
        const company = (await readCompany(id)).data?.data;
        if (!company?.id) return null;
        const lists = Object.entries(get().cardLists).map(([cardId, list]) => [
          cardId,
          list.companies.some((other) => other.id === id)
            ? { ...list, companies: list.companies.map((other) => (other.id === id ? company : other)) }
            : list,
        ]);
        set({ cardLists: Object.fromEntries(lists) as CustomerState['cardLists'] });
        return company;
      },
    };
  });
});
export const CustomerProvider = store.Provider;
export const useCustomerContext = store.useContext;
/** The store itself, or nothing outside its provider. */
export const useOptionalCustomerStore = store.useOptionalStoreApi;
