import { createStore, type StoreApi } from 'zustand';
import {
  EMPTY_OUTREACH_POOL_FILTER,
  isSameOutreachPoolFilter,
  type OutreachPoolFilter,
} from '../model/pool-filter';
import type { OutreachPlanCard } from '../../model/plan';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';
import { poolCompanyName } from '../model/pool-status';
import { shownMembers, arrangeGroups } from './groups';
import type { BatchRun } from './batch-run';
import { createCardActions } from './card-actions';
import { createDeeds } from './deeds';
import { createFirstStatus } from './first-status';
import { createStillness } from './hold-still';
import { createLoads } from './loads';
import { firstQuery } from './query';
import { joinDeed } from './run-deed';
import { createSelectAll } from './select-all';
import {
  added,
  effectiveSelection,
  isAllShown,
  isSelectable,
  NOBODY,
  without,
  type SelectionRules,
} from './selection';
import type { BoardHost, BoardState } from './state';

interface BoardStart {
  agentId: number | null;
  initialFilter?: Partial<OutreachPoolFilter> | null | undefined;
  batch: StoreApi<BatchRun>;
  host: BoardHost;
}
/** One board, from its opening to its end: its data and everything that can be done on it. */
export function createBoard({ agentId, initialFilter, batch, host: first }: BoardStart) {
  let current = first;
  const host = () => current;
  const store = createStore<BoardState>(() => ({
    query: firstQuery(agentId, initialFilter),
    data: null,
    todayPlan: null,
    load: 'full',
    failure: null,
    pages: {},
    turning: [],
    heldOrder: null,
    left: null,
    selected: NOBODY,
    isSelectingAll: false,
    unlistedSelectable: 0,
    busyKey: '',
    dialog: null,
  }));
  const { getState: get, setState: set } = store;
  const still = createStillness(() => {
    const { data, query, pages } = get();
    return data ? shownMembers(data, query, pages) : [];
  });
  const firstStatus = createFirstStatus(get, still);
  const loads = createLoads({ store, batch, host }, still, firstStatus);
  const board = { store, batch, host, refresh: loads.refresh };
  const selectAll = createSelectAll(board);
  const deeds = createDeeds(board);
  const rules = (): SelectionRules => ({
    agentId: get().query.agentId,
    isReadOnly: host().isReadOnly,
    batchStatuses: batch.getState().statuses,
  });
  if (initialFilter) firstStatus.chose();
  joinDeed(board);

  const ask: typeof loads.ask = (query, more) => {
    selectAll.abort();
    return loads.ask(query, more);
  };
  const filterBy = (change: Partial<OutreachPoolFilter>, { isChoice = true } = {}) => {
    if (isChoice) firstStatus.chose();
    const { query, failure } = get();
    const filter = { ...query.filter, ...change };
    // The tab that is shown already, or the same conditions again: the list stays where it is.
    const isSame = isSameOutreachPoolFilter(filter, query.filter);
    if (isSame && query.page === 1 && !failure) return Promise.resolve();
    return ask({ ...query, page: 1, filter: isSame ? query.filter : filter });
  };

  /** The state that the board has chosen by itself would hide companies that the user asks for. */
  const withoutAutomaticStatus = (filter: OutreachPoolFilter): OutreachPoolFilter => {
    if (!firstStatus.isAutomatic()) return filter;
    firstStatus.chose();
    return { ...filter, poolStatuses: [] };
  };

  return {
    ...board,
    /** The shell gives new operations each time it is drawn. */
    meet: (next: BoardHost) => {
      current = next;
    },
    still,
    deeds,
    rules,
    actions: createCardActions(board, deeds, rules),
    load: loads.load,
    /** Stops what only this board wants. */
    close: () => selectAll.abort(),
    /** Its part of the batch is done: those companies are chosen no longer. */
    unselect: (keys: readonly string[]) => set(({ selected }) => ({ selected: without(selected, keys) })),
    renewSelected: selectAll.renewSelected,
    clearSelection: () => set({ selected: NOBODY }),

    showAgent: (id: number | null) => {
      if (id !== get().query.agentId) void ask({ ...get().query, agentId: id, page: 1 });
    },
    search: (text: string) => {
      const { query } = get();
      const search = text.trim();
      if (search === query.search) return;
      const filter = withoutAutomaticStatus(query.filter);
      void ask({ ...query, page: 1, search, filter });
    },
    turnPage: (page: number) => ask({ ...get().query, page }),
    turnGroup: loads.turnGroup,
    showStatus: (status: string | null) => filterBy({ poolStatuses: status ? [status] : [] }),
    showPending: () => filterBy({ poolStatuses: ['pending_approval'] }, { isChoice: false }),
    applyFilter: (filter: OutreachPoolFilter) => filterBy(filter),
    showAdvice: (advice: string) =>
      filterBy({ ...withoutAutomaticStatus(get().query.filter), adviceStates: [advice] }),
    /** The steps of a paused company are to be approved one by one: its card must not leave with the list of paused ones. */
    resumeCard: async (card: OutreachPlanCard) => {
      const { query, data, pages } = get();
      const key = poolMemberKey(card.agent_id ?? 0, card.company_basic_id ?? 0);
      const member =
        data &&
        shownMembers(data, query, pages).find((one) => memberSelectionKey(one, query.agentId) === key);
      const isDone = await deeds.resumeCard(card);
      const { poolStatuses } = query.filter;
      if (!isDone || !member || get().query !== query) return;
      if (!poolStatuses.length || poolStatuses.includes('pending_approval')) return;
      const filter = { ...query.filter, poolStatuses: [] };
      await ask({ ...query, page: 1, search: poolCompanyName(member), filter });
    },
    clearFilters: () => {
      firstStatus.chose();
      return ask({ ...get().query, page: 1, search: '', filter: EMPTY_OUTREACH_POOL_FILTER });
    },

    /** Chooses all that fit the query, also on other pages; or nobody, when all are chosen. */
    selectAll: async () => {
      const { data, query, pages, selected, unlistedSelectable, load } = get();
      // During a full load, what is known answers another question.
      if (!data || load === 'full' || batch.getState().isRunning || get().isSelectingAll) return;
      const groups = arrangeGroups(data, query, pages, null);
      const shown = shownMembers(data, query, pages).filter((member) => isSelectable(member, rules()));
      const isEverything = isAllShown(data, query, groups);
      const total = isEverything ? shown.length : data.selectableTotal + unlistedSelectable;
      const chosen = effectiveSelection(selected, rules()).length;
      if (chosen > 0 && chosen >= total) set({ selected: NOBODY });
      else if (isEverything) set({ selected: added(selected, shown, query.agentId) });
      else await selectAll.run(rules);
    },
  };
}
export type WorkbenchBoard = ReturnType<typeof createBoard>;
