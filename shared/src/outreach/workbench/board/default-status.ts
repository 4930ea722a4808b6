import type { BoardData } from './board-data';
import type { ListFreeze } from './list-freeze';
import { hasSearchOrFilters, type BoardQuery } from './query';
import type { BoardState } from './state';

/** Filters the newly opened board by "pending approval", unless the user has chosen a filter before. */
export function createDefaultStatus(state: () => BoardState, freeze: ListFreeze) {
  let chosenBy: 'none' | 'board' | 'user' = 'none';
  return {
    /** The user has chosen a filter. */
    markChosen: () => {
      chosenBy = 'user';
    },
    isAutomatic: () => chosenBy === 'board',
    isChosen: () => chosenBy === 'user',
    /** The query to load after a response; null to keep the current one. */
    next({ agents }: BoardData, query: BoardQuery): BoardQuery | null {
      const hasWaiting = agents.some(({ pending_approval }) => pending_approval > 0);
      // Does not switch under the pointer or while companies are selected.
      if (chosenBy !== 'none' || !hasWaiting || freeze.isFrozen() || state().selected.size) return null;
      // The searched company may have another status.
      if (hasSearchOrFilters(query)) return null;
      chosenBy = 'board';
      // "去处理" has set the status already.
      if (query.filter.poolStatuses.length) return null;
      return { ...query, filter: { ...query.filter, poolStatuses: ['pending_approval'] } };
    },
  };
}
export type DefaultStatus = ReturnType<typeof createDefaultStatus>;
