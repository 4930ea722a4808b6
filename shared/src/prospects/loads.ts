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
      const { items: companies, failure } = await readCardCompanies(cardId);
      const { cardLists, cardCounts } = get();
      const list = cardLists[cardId];
      // A list that was forgotten meanwhile stays so.
      if (newest.get(cardId) !== mine || !list) return;
      set({
        cardLists: {
          ...cardLists,
          [cardId]: failure ? { phase: 'failed', companies: list.companies } : { phase: 'ready', companies },
        },
        ...(!failure && { cardCounts: { ...cardCounts, [cardId]: companies.length } }),
      });
    },
    async refreshSpecificCompany(id: number): Promise<ProspectCompany | null> {
      const answer = await readCompany(id);
      if (answer.error !== undefined) return null;
      const company = answer.data;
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
