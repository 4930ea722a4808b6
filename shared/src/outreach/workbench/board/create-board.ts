import { createStore, type StoreApi } from 'zustand';
import {
  EMPTY_OUTREACH_POOL_FILTER,
  isSameOutreachPoolFilter,
  type OutreachPoolFilter,
} from '../model/pool-filter';
import type { OutreachPlanCard } from '../../model/plan';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';
import { poolCompanyName } from '../model/pool-status';
import { visibleMembers } from './groups';
import type { BatchRun } from './batch-run';
import { busyKeys } from './busy-key';
import { createCardActions } from './card-actions';
import { createMemberActions, endSearchFor } from './member-actions';
import { createDefaultStatus } from './default-status';
import { createListFreeze } from './list-freeze';
import { createLoads } from './loads';
import { initialQuery } from './query';
import { registerBoard } from './open-board';
import { createSelectAll } from './select-all';
import { withMembers, effectiveSelection, findSelectable, EMPTY_SELECTION, withoutKeys } from './selection';
import type { WorkbenchProps, BoardState } from './state';

/** Batches that move all their companies out of the pool. */
const LEAVING_BATCHES = [busyKeys.batch(['human_takeover']), busyKeys.batch(['return_to_sea'])];

interface BoardOptions {
  agentId: number | null;
  initialFilter?: Partial<OutreachPoolFilter> | null | undefined;
  batch: StoreApi<BatchRun>;
  props: WorkbenchProps;
}
/** Creates the state and operations of one board; lives as long as the board is open. */
export function createBoard({ agentId, initialFilter, batch, props: initialProps }: BoardOptions) {
  let current = initialProps;
  const getProps = () => current;
  const store = createStore<BoardState>(() => ({
    query: initialQuery(agentId, initialFilter),
    previousView: null,
    data: null,
    todayPlan: null,
    hasPlanFailed: false,
    load: 'full',
    failure: null,
    pages: {},
    loadingGroupIds: [],
    frozenOrder: null,
    removedMember: null,
    selected: EMPTY_SELECTION,
    isSelectingAll: false,
    selectableTotalCorrection: 0,
    busyKey: '',
    dialog: null,
  }));
  const { getState: get, setState: set } = store;
  const freeze = createListFreeze(() => {
    const { data, query, pages } = get();
    return data ? visibleMembers(data, query, pages) : [];
  });
  const defaultStatus = createDefaultStatus(get, freeze);
  const loads = createLoads({ store, batch, getProps }, freeze, defaultStatus);
  const board = { store, batch, getProps, refresh: loads.refresh, search: searchFor };
  const selectAll = createSelectAll(board);
  const memberActions = createMemberActions(board);
  if (initialFilter) defaultStatus.markChosen();
  registerBoard(board);

  const changeQuery: typeof loads.changeQuery = (query, more) => {
    selectAll.abort();
    return loads.changeQuery(query, more);
  };
  const clearSelection = () => {
    selectAll.abort();
    set({ selected: EMPTY_SELECTION });
  };
  const filterBy = (change: Partial<OutreachPoolFilter>, search = get().query.search) => {
    const { query, failure } = get();
    const filter = { ...query.filter, ...change };
    if (search !== query.search || !isSameOutreachPoolFilter(filter, query.filter))
      return changeQuery({ ...query, page: 1, search, filter });
    // Selecting the active tab or the same filter again returns to the first page and retries after a failure.
    return query.page > 1 || failure ? changeQuery({ ...query, page: 1 }) : Promise.resolve();
  };
  const chooseFilter = (change: Partial<OutreachPoolFilter>, search?: string) => {
    defaultStatus.markChosen();
    return filterBy(change, search);
  };

  /** The default status filter would hide companies that the user searches for. */
  const withoutAutomaticStatus = (filter: OutreachPoolFilter): OutreachPoolFilter => {
    if (!defaultStatus.isAutomatic()) return filter;
    defaultStatus.markChosen();
    return { ...filter, poolStatuses: [] };
  };

  /** Keeps the list until the results arrive, because the user may already be reading or editing a mail in it. */
  function searchFor(text: string): void {
    const { query, pages, data, load, frozenOrder } = get();
    const search = text.trim();
    if (search === query.search) return;
    const filter = withoutAutomaticStatus(query.filter);
    const isListVisible = load !== 'full' && Boolean(data?.members.length);
    const previousView = get().previousView ?? (isListVisible ? { query, pages } : null);
    void changeQuery({ ...query, page: 1, search, filter }, { previousView, frozenOrder });
  }

  return {
    ...board,
    /** Updates the callbacks, which the shell recreates on each render. */
    setProps: (next: WorkbenchProps) => {
      current = next;
    },
    freeze,
    memberActions,
    actions: createCardActions(board, memberActions),
    load: loads.load,
    poll: loads.poll,
    /** The search and filter that the user has chosen, for the next board; null for the default ones. */
    chosenFilter: (): OutreachPoolFilter | null => {
      const { search, filter } = get().query;
      return defaultStatus.isChosen() || search
        ? { ...filter, companyNameKeyword: search || filter.companyNameKeyword }
        : null;
    },
    /** Nothing stays selected out of sight, where "重试" in a notice would use it. */
    close: clearSelection,
    /** Deselects companies that a batch has completed, and ends a search if they all have left the pool. */
    unselect: (keys: readonly string[]) => {
      set(({ selected }) => ({ selected: withoutKeys(selected, keys) }));
      if (LEAVING_BATCHES.includes(batch.getState().busyKey)) endSearchFor(board, keys);
    },
    clearSelection,

    showAgent: (id: number | null) => {
      if (id !== get().query.agentId) void changeQuery({ ...get().query, agentId: id, page: 1 });
    },
    openPage: (page: number) => changeQuery({ ...get().query, page }),
    openGroupPage: loads.openGroupPage,
    showStatus: (status: string | null) => chooseFilter({ poolStatuses: status ? [status] : [] }),
    /** For "去处理" in the notice about waiting companies, which is not a filter that the user has chosen. */
    showPending: () => filterBy({ poolStatuses: ['pending_approval'] }),
    applyFilter: chooseFilter,
    /** Shows all companies with this advice: an earlier search or filter could hide them. */
    showAdvice: (advice: string) =>
      chooseFilter({ ...EMPTY_OUTREACH_POOL_FILTER, adviceStates: [advice] }, ''),
    /**
     * Resumes a paused company so that its steps can be approved one by one. Searches for the company afterwards,
     * because its card would leave the list of paused ones.
     */
    resumeCard: async (card: OutreachPlanCard) => {
      const { query, data, pages } = get();
      const key = poolMemberKey(card.agent_id ?? 0, card.company_basic_id ?? 0);
      const member =
        data && visibleMembers(data, query, pages).find((one) => memberSelectionKey(one) === key);
      const isDone = await memberActions.resumeCard(card);
      const { poolStatuses } = query.filter;
      if (!isDone || !member || get().query !== query) return;
      if (!poolStatuses.length || poolStatuses.includes('pending_approval')) return;
      const filter = { ...query.filter, poolStatuses: [] };
      await changeQuery({ ...query, page: 1, search: poolCompanyName(member), filter });
    },
    clearFilters: () => chooseFilter(EMPTY_OUTREACH_POOL_FILTER, ''),

    /** Selects all companies that match the query, on all pages; deselects them if all are selected. */
    toggleAll: async () => {
      const { data, query, pages, selected, selectableTotalCorrection, load, previousView, isSelectingAll } =
        get();
      // During a full load, and after a failed search, the data still belongs to the previous query.
      if (!data || load === 'full' || previousView || batch.getState().isRunning || isSelectingAll) return;
      const { isReadOnly } = getProps();
      const view = { data, query, pages };
      const { visible, areAllVisible, total } = findSelectable(view, selectableTotalCorrection, isReadOnly);
      const selectedCount = effectiveSelection(selected, isReadOnly).length;
      if (selectedCount > 0 && selectedCount >= total) set({ selected: EMPTY_SELECTION });
      else if (areAllVisible) set({ selected: withMembers(selected, visible) });
      else await selectAll.run();
    },
  };
}
export type WorkbenchBoard = ReturnType<typeof createBoard>;
