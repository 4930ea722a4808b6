import { createStore, type StoreApi } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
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

const customers = defineAccountStore<CustomerState>('a CustomerProvider', 'useCustomerContext', () => {
  const loads = onFirstUse(async () => (await import('./loads')).createLoads(store));
  const store: StoreApi<CustomerState> = createStore((set, get) => ({
    loading: false,
    cardLists: {},
    cardCounts: {},
    async refreshCardList(cardId) {
      const companies = get().cardLists[cardId]?.companies ?? [];
      set({ cardLists: { ...get().cardLists, [cardId]: { phase: 'loading', companies } } });
      await (await loads()).loadCardList(cardId);
    },
    keepOnlyCardList(cardId) {
      const kept = cardId === undefined ? undefined : get().cardLists[cardId];
      set({ cardLists: cardId !== undefined && kept ? { [cardId]: kept } : {} });
    },
    refreshSpecificCompany: async (id) => (await loads()).refreshSpecificCompany(id),
  }));
  return { store };
});
export const CustomerProvider = customers.Provider;
export const useCustomerContext = customers.useContext;
/** The store itself, or nothing outside its provider. */
export const useOptionalCustomerStore = customers.useOptionalStoreApi;
