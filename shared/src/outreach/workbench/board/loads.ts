import type { ApiResult } from '@/core/http';
import { readWithRetries } from '@/core/http/lost-response';
import { createStoreReading, type ReadingStatus } from '@/core/reading/store-reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { getOutreachWorkbench, getOutreachWorkbenchTodayPlan } from '../../calls/workbench';
import type { OutreachTodayPlanData } from '../../model/daily-digest';
import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../../model/workbench';
import { applyResponse } from './apply-response';
import { withoutCompanies, type BoardData } from './board-data';
import type { DefaultStatus } from './default-status';
import { createGroupPages, type ReadPages } from './group-pages';
import type { ListFreeze } from './list-freeze';
import { createMissingCompaniesCheck } from './missing-companies';
import { listRequest, pageCountOf, type BoardQuery } from './query';
import { EMPTY_SELECTION } from './selection';
import type { Board, BoardState } from './state';

/** A response about one assistant does not update the others' chips, so those are refreshed at this interval. */
const OTHERS_INTERVAL_MS = 60_000;

interface BoardAnswer {
  list: OutreachWorkbenchPage;
  allAgents: readonly OutreachWorkbenchAgent[] | undefined;
  readPages: ReadPages;
}
/** Identifies the list to the reading. Without the page, so that data stays current while another page loads. */
type ListQuery = Omit<BoardQuery, 'page'>;
const listOf = ({ page: _, ...list }: BoardQuery): ListQuery => list;

/** The last non-empty page, if the current one has become empty. */
const pageBefore = ({ members, total }: BoardData, query: BoardQuery): BoardQuery | null =>
  !members.length && query.page > 1 ? { ...query, page: Math.min(query.page - 1, pageCountOf(total)) } : null;

export function createLoads(
  board: Omit<Board, 'refresh' | 'search'>,
  freeze: ListFreeze,
  defaultStatus: DefaultStatus,
) {
  const { store, getProps } = board;
  const { getState: get, setState: set } = store;
  const groupPages = createGroupPages(store, freeze);
  const checkMissingCompanies = createMissingCompaniesCheck(board, freeze);
  let othersLoadedAt = 0;
  /** The assistant of `todayPlan`. */
  let planAgentId: BoardQuery['agentId'] = null;

  /** Without a new plan, the last one of the same assistant stays. */
  function showPlan(plan: ApiResult<OutreachTodayPlanData>, agentId: BoardQuery['agentId']): void {
    const lastPlan = planAgentId === agentId ? get().todayPlan : null;
    planAgentId = agentId;
    const hasPlanFailed = plan.error !== undefined;
    set({ todayPlan: hasPlanFailed ? lastPlan : plan.data, hasPlanFailed });
  }

  async function requestBoard(signal: AbortSignal): Promise<ApiResult<BoardAnswer>> {
    const { query, pages } = get();
    const { agentId } = query;
    const isDue = Math.abs(Date.now() - othersLoadedAt) > OTHERS_INTERVAL_MS;
    const loadsOthers = isDue && agentId !== null && getProps().agents.length > 1;
    if (loadsOthers) othersLoadedAt = Date.now();
    const [list, others, plan, readPages] = await Promise.all([
      getOutreachWorkbench(...listRequest(query), signal),
      loadsOthers ? getOutreachWorkbench({ pageSize: 1, perAgentLimit: 1 }) : null,
      getOutreachWorkbenchTodayPlan(agentId === null ? [] : [agentId]),
      groupPages.read(query, pages),
    ]);
    if (!signal.aborted) showPlan(plan, agentId);
    if (list.error !== undefined) return list;
    const allAgents = others?.error === undefined ? others?.data.agents : undefined;
    return { ...list, data: { list: list.data, allAgents, readPages } };
  }

  function apply({ list, allAgents, readPages }: BoardAnswer): void {
    const isUserWaiting = get().load !== null;
    const isEditingDuringSearch = get().previousView !== null && freeze.getInteraction().editedKey !== null;
    applyResponse(board, freeze, {
      list,
      pages: groupPages.merge(readPages),
      allAgents,
      // Search results do not remove a mail that the user is editing.
      isRequestedByUser: isUserWaiting && !isEditingDuringSearch,
    });
    // As the service lists them: on the board, a company that is being edited stays.
    const onPages = readPages.flatMap(({ result }) => (result.status === 'read' ? result.page.members : []));
    void checkMissingCompanies([...list.items, ...onPages]);
  }

  function show({ isLoading, failure, isCurrent }: ReadingStatus, answer?: { data: BoardAnswer }): void {
    const isNewFailure = failure !== null && failure !== get().failure;
    // The list belongs to another query. While a search loads, and if it fails, the previous list stays (`previousView`).
    const isListOutdated = !isCurrent && get().previousView === null;
    if (answer) apply(answer.data);
    else if (isNewFailure && isListOutdated) set(({ data }) => ({ data: data && withoutCompanies(data) }));
    const awaited: BoardState['load'] = isCurrent ? 'page' : 'full';
    set({ load: isLoading ? awaited : null, failure });
    if (isNewFailure) showGlobalErrorNotice(failure, { fallback: '加载跨助手工作台失败' });
    if (answer) correctQuery();
  }

  /** After a response: filters a newly opened board by its default status, and leaves a page that has become empty. */
  function correctQuery(): void {
    const { data, query } = get();
    if (!data) return;
    const next = query.agentId === null ? defaultStatus.next(data, query) : pageBefore(data, query);
    if (next) void changeQuery(next);
  }

  const reading = createStoreReading<BoardAnswer, ListQuery>({
    read: (_, signal) => requestBoard(signal),
    show,
  });

  /** Reads for the user. */
  async function load(): Promise<void> {
    othersLoadedAt = 0;
    await reading.load(listOf(get().query));
  }
  /** Changes the query and resets the state that belonged to the previous one. */
  function changeQuery(query: BoardQuery, more: Partial<BoardState> = {}): Promise<void> {
    const isSameList = JSON.stringify(listOf(query)) === JSON.stringify(listOf(get().query));
    const resetState = isSameList
      ? {}
      : {
          previousView: null,
          selected: EMPTY_SELECTION,
          selectableTotalCorrection: 0,
          pages: {},
        };
    // The response to a group's page no longer counts.
    set({ query, loadingGroupIds: [], removedMember: null, frozenOrder: null, ...resetState, ...more });
    return load();
  }

  return {
    load,
    changeQuery,
    /** Reads again after a change at the service. With retries, since a stale card would offer the same action again. */
    async refresh(): Promise<void> {
      othersLoadedAt = 0;
      // `restart` discards a pending response, which may lack the change. While the user waits for a list, `refresh` lets it arrive
      // first: companies may be added faster than the list loads, and it would never appear.
      await readWithRetries(() => (get().load === 'full' ? reading.refresh() : reading.restart()));
    },
    poll: reading.poll,
    openGroupPage: groupPages.open,
  };
}
export type Loads = ReturnType<typeof createLoads>;
