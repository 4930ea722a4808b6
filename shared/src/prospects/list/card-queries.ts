import { EMPTY_PROSPECT_ADVANCED_FILTER, type ProspectAdvancedFilter } from '../filter/model';

export interface ChatCardListQuery {
  searchQuery: string;
  advancedFilter: ProspectAdvancedFilter;
}

const EMPTY: ChatCardListQuery = { searchQuery: '', advancedFilter: EMPTY_PROSPECT_ADVANCED_FILTER };

/** By the customer store, which ends with its user: nobody finds what another one has looked for. */
const chatCardListQueryById = new WeakMap<object, Map<number, ChatCardListQuery>>();

/** What the list of a card was last narrowed by, for as long as the client runs. */
export const readChatCardListQuery = (store: object, cardId: number): ChatCardListQuery =>
  chatCardListQueryById.get(store)?.get(cardId) ?? EMPTY;

export function writeChatCardListQuery(store: object, cardId: number, query: ChatCardListQuery): void {
  const known = chatCardListQueryById.get(store) ?? new Map<number, ChatCardListQuery>();
  chatCardListQueryById.set(store, known.set(cardId, query));
}
