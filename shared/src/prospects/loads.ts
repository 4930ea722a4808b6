import type { StoreApi } from 'zustand';
import { readCardCompanies, readCompany } from './api';
import type { ProspectCompany } from './company';
import type { CustomerState } from './store';

export function createLoads({ getState: get, setState: set }: StoreApi<CustomerState>) {
  const newest = new Map<number, symbol>();
  return {
    async loadCardList(cardId: number): Promise<void> {
      const mine = Symbol('load');
      newest.set(cardId, mine);
      const read = await readCardCompanies(cardId);
      const { cardLists, cardCounts } = get();
      const list = cardLists[cardId];
      // A list that was forgotten meanwhile stays so.
      if (newest.get(cardId) !== mine || !list) return;
      set({
        cardLists: {
          ...cardLists,
          [cardId]: read
            ? { phase: 'ready', companies: read }
            : { phase: 'failed', companies: list.companies },
        },
        ...(read && { cardCounts: { ...cardCounts, [cardId]: read.length } }),
      });
    },
    async refreshSpecificCompany(id: number): Promise<ProspectCompany | null> {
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
}
