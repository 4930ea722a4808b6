import { readWithRetries } from '@/core/http/lost-response';
import { showGlobalErrorNotice } from '@/design/theme';
import { getOutreachWorkbench, getOutreachWorkbenchTodayPlan } from '../../calls/workbench';
import { memberSelectionKey } from '../model/member-key';
import { withoutCompanies, type BoardData } from './board-data';
import type { DefaultStatus } from './default-status';
import { visibleMembers, type GroupPages } from './groups';
import type { ListFreeze } from './list-freeze';
import { updateMissingCompanies } from './missing-companies';
import { listRequest, pageCountOf, type BoardQuery } from './query';
import { EMPTY_SELECTION } from './selection';
import type { Board, BoardState } from './state';
import { applyResponse } from './apply-response';
import { createGroupPages } from './group-pages';

const LOAD_FAILURE = '加载跨助手工作台失败';
/** A response about one assistant does not update the others' chips, so those are refreshed at this interval. */
const OTHERS_INTERVAL_MS = 60_000;
/**
 * "full" hides the list until it is loaded (except for a search), "page" keeps it; both report failures. "quiet" and
 * "background" do not.
 */
type LoadKind = 'full' | 'page' | 'quiet' | 'background';

/** The last non-empty page, if the current one has become empty. */
const pageBefore = ({ members, total }: BoardData, query: BoardQuery): BoardQuery | null =>
  !members.length && query.page > 1 ? { ...query, page: Math.min(query.page - 1, pageCountOf(total)) } : null;

/** Whether two queries differ at most in the page. */
const isSameList = (one: BoardQuery, other: BoardQuery): boolean =>
  one.agentId === other.agentId && one.filter === other.filter && one.search === other.search;

export function createLoads(board: Omit<Board, 'refresh'>, freeze: ListFreeze, defaultStatus: DefaultStatus) {
  const { store, getProps } = board;
  const { getState: get, setState: set } = store;
  const groupPages = createGroupPages(store, freeze);
  /** Number of the last load started. */
  let lastStarted = 0;
  /** Responses to loads up to this number are outdated. */
  let lastApplied = 0;
  /** Number of the last load that shows a loading state. */
  let lastVisible = 0;
  let isBackgroundLoading = false;
  let othersLoadedAt = 0;
  /** The user waits for a load, which a later one of the client may replace. */
  let isAwaited = false;
  /** What the displayed companies and figures belong to; undefined before the first response. */
  let companiesQuery: BoardQuery | undefined;
  let figuresAgentId: BoardQuery['agentId'] | undefined;

  function readBoard(kind: LoadKind, query: BoardQuery, pages: GroupPages) {
    const { agentId } = query;
    const isDue = kind !== 'background' || Math.abs(Date.now() - othersLoadedAt) > OTHERS_INTERVAL_MS;
    const loadsOthers = isDue && agentId !== null && getProps().agents.length > 1;
    if (loadsOthers) othersLoadedAt = Date.now();
    const readList = () => getOutreachWorkbench(...listRequest(query));
    return Promise.all([
      // After an action: a stale card would offer the same action again.
      kind === 'quiet' ? readWithRetries(readList) : readList(),
      loadsOthers ? getOutreachWorkbench({ pageSize: 1, perAgentLimit: 1 }) : null,
      getOutreachWorkbenchTodayPlan(agentId === null ? [] : [agentId]),
      groupPages.read(query, pages),
    ]);
  }

  async function load(kind: LoadKind): Promise<void> {
    if (kind === 'background' && isBackgroundLoading) return;
    const { query, pages } = get();
    const loadNumber = (lastStarted += 1);
    const isRequestedByUser = kind === 'full' || kind === 'page';
    isAwaited ||= isRequestedByUser;
    if (kind === 'background') isBackgroundLoading = true;
    else {
      lastVisible = loadNumber;
      set(({ load: currentLoad }) => ({
        load: kind === 'full' || currentLoad === 'full' ? 'full' : 'quiet',
      }));
    }
    const [list, others, plan, readPages] = await readBoard(kind, query, pages);
    if (kind === 'background') isBackgroundLoading = false;
    const isNewest = loadNumber > lastApplied;
    // During a full load an older response is better than none: companies may be added faster than the list loads.
    const isCurrent = get().query === query && (isNewest || get().load === 'full');
    const endLoading = () => {
      if (loadNumber === lastVisible) set({ load: null });
    };
    if (!isCurrent) return endLoading();
    if (plan.error === undefined) {
      figuresAgentId = query.agentId;
      set({ todayPlan: plan.data });
    } else if (figuresAgentId !== query.agentId) set({ todayPlan: null });
    if (list.error !== undefined) {
      // After a failed search the previous list stays, as it does while a search loads.
      const isOtherList = !companiesQuery || !isSameList(companiesQuery, query);
      if (isOtherList && !get().previousView) set(({ data }) => ({ data: data && withoutCompanies(data) }));
      if (isAwaited && loadNumber === lastVisible) {
        isAwaited = false;
        set({ failure: list });
        showGlobalErrorNotice(list, { fallback: LOAD_FAILURE });
      }
      return endLoading();
    }
    lastApplied = Math.max(lastApplied, loadNumber);
    const { data: before } = get();
    companiesQuery = query;
    isAwaited = false;
    applyResponse(board, freeze, {
      list: list.data,
      pages: groupPages.merge(readPages),
      allAgents: others?.error === undefined ? others?.data.agents : undefined,
      // Search results do not remove a mail that the user is editing.
      isRequestedByUser:
        (isRequestedByUser || get().load === 'full') &&
        !(get().previousView && freeze.getInteraction().editedKey),
    });
    const { data } = get();
    void updateMissingCompanies(
      board,
      freeze,
      [...list.data.items, ...Object.values(get().pages).flatMap((page) => page?.members ?? [])],
      before && new Set(visibleMembers(before, query, pages).map((member) => memberSelectionKey(member))),
    );
    const next = data && (query.agentId === null ? defaultStatus.next(data, query) : pageBefore(data, query));
    // Any response ends the loading state, whichever load started it.
    if (!next) return set({ load: null });
    // The assistants' further pages belong to the previous query.
    set({ query: next, ...(next.agentId === null ? { pages: {}, loadingGroupIds: [] } : {}) });
    return load(next.agentId === null ? 'full' : 'page');
  }

  return {
    load,
    /** Reloads everything. Responses to earlier requests are outdated and get ignored. */
    refresh: () => {
      lastApplied = lastStarted;
      return load('quiet');
    },
    /** Changes the query and resets the state that belonged to the previous one. */
    changeQuery: (query: BoardQuery, more: Partial<BoardState> = {}) => {
      const isPage = isSameList(query, get().query);
      const resetState = isPage
        ? {}
        : {
            previousView: null,
            selected: EMPTY_SELECTION,
            unlistedSelectable: 0,
            pages: {},
            loadingGroupIds: [],
          };
      set({ query, removedMember: null, frozenOrder: null, ...resetState, ...more });
      return load(isPage ? 'page' : 'full');
    },
    openGroupPage: groupPages.open,
  };
}
export type Loads = ReturnType<typeof createLoads>;
