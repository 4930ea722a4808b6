import { EMPTY_PROSPECT_ADVANCED_FILTER, type ProspectAdvancedFilter } from '../filter/model';

interface ChatCardListQuery {
  searchQuery: string;
  advancedFilter: ProspectAdvancedFilter;
}

const EMPTY: ChatCardListQuery = { searchQuery: '', advancedFilter: EMPTY_PROSPECT_ADVANCED_FILTER };

/** In memory only, and keyed by customer store, so that the next user does not see them. */
const chatCardListQueryById = new WeakMap<object, Map<number, ChatCardListQuery>>();

/** Returns a card list's last search and filter. */
export const readChatCardListQuery = (store: object, cardId: number): ChatCardListQuery =>
  chatCardListQueryById.get(store)?.get(cardId) ?? EMPTY;

export function writeChatCardListQuery(store: object, cardId: number, query: ChatCardListQuery): void {
  const queries = chatCardListQueryById.get(store) ?? new Map<number, ChatCardListQuery>();
  chatCardListQueryById.set(store, queries.set(cardId, query));
}
