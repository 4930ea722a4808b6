import type { BoardData } from './answer';
import type { Stillness } from './hold-still';
import { isNarrowed, type BoardQuery } from './query';
import type { BoardState } from './state';

/** The first look at the board goes to what waits for a decision, unless the user has chosen before. */
export function createFirstStatus(state: () => BoardState, still: Stillness) {
  let chosenBy: 'nobody' | 'board' | 'user' = 'nobody';
  return {
    /** The user has chosen what to see. */
    chose: () => {
      chosenBy = 'user';
    },
    isAutomatic: () => chosenBy === 'board',
    /** What the board asks next, once this has come; nothing where it stays as it is. */
    next({ agents }: BoardData, query: BoardQuery): BoardQuery | null {
      const hasWaiting = agents.some(({ pending_approval }) => pending_approval > 0);
      // Whoever already points at something, or has chosen companies, is not taken elsewhere.
      if (chosenBy !== 'nobody' || !hasWaiting || still.isHeld() || state().selected.size) return null;
      // The company that is searched for may be in another state.
      if (isNarrowed(query)) return null;
      const { filter } = query;
      const isChosen = filter.poolStatuses.length > 0;
      chosenBy = isChosen ? 'user' : 'board';
      return isChosen ? null : { ...query, filter: { ...filter, poolStatuses: ['pending_approval'] } };
    },
  };
}
export type FirstStatus = ReturnType<typeof createFirstStatus>;
