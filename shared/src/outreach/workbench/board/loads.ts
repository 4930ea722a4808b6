import { readWithRetries } from '@/core/http/lost-response';
import { showGlobalErrorNotice } from '@/design/theme';
import { getOutreachWorkbench, getOutreachWorkbenchTodayPlan } from '../../calls/workbench';
import { withoutCompanies, type BoardData } from './answer';
import type { FirstStatus } from './first-status';
import type { GroupPages } from './groups';
import type { Stillness } from './hold-still';
import { listRequest, pagesOf, type BoardQuery } from './query';
import { NOBODY } from './selection';
import type { Board, BoardState } from './state';
import { takeAnswer } from './take-answer';
import { createTurnedPages } from './turned-pages';

const LOAD_FAILURE = '加载跨助手工作台失败';
/** An answer about one assistant says nothing of the others, whose chips stand beside it. */
const OTHERS_EVERY_MS = 60_000;
/** "full" takes the list away until it is read, "page" leaves it; both say when they fail. "quiet" and "background" do not. */
type LoadKind = 'full' | 'page' | 'quiet' | 'background';

/** The page that has become empty gives way to the last one that is not. */
const pageBefore = ({ members, total }: BoardData, query: BoardQuery): BoardQuery | null =>
  !members.length && query.page > 1 ? { ...query, page: Math.min(query.page - 1, pagesOf(total)) } : null;

export function createLoads(board: Omit<Board, 'refresh'>, still: Stillness, firstStatus: FirstStatus) {
  const { store, host } = board;
  const { getState: get, setState: set } = store;
  const turned = createTurnedPages(store, still);
  /** Loads have numbers. This is the last one's. */
  let asked = 0;
  /** What was asked up to this one says nothing new any more. */
  let counted = 0;
  /** Of the last one that shows that it is under way. */
  let shown = 0;
  let isInBackground = false;
  let othersAskedAt = 0;
  /** The assistants whose companies and figures are shown; undefined before the first answer. */
  let companiesOf: BoardQuery['agentId'] | undefined;
  let figuresOf: BoardQuery['agentId'] | undefined;

  function readBoard(kind: LoadKind, query: BoardQuery, pages: GroupPages) {
    const { agentId } = query;
    const isDue = kind !== 'background' || Math.abs(Date.now() - othersAskedAt) > OTHERS_EVERY_MS;
    const asksForOthers = isDue && agentId !== null && host().agents.length > 1;
    if (asksForOthers) othersAskedAt = Date.now();
    const readList = () => getOutreachWorkbench(...listRequest(query));
    return Promise.all([
      // Something was done: a card that still offers it would have it done again.
      kind === 'quiet' ? readWithRetries(readList) : readList(),
      asksForOthers ? getOutreachWorkbench({ pageSize: 1, perAgentLimit: 1 }) : null,
      getOutreachWorkbenchTodayPlan(agentId === null ? [] : [agentId]),
      turned.read(query, pages),
    ]);
  }

  async function load(kind: LoadKind): Promise<void> {
    if (kind === 'background' && isInBackground) return;
    const { query, pages } = get();
    const mine = (asked += 1);
    const isAsked = kind === 'full' || kind === 'page';
    if (kind === 'background') isInBackground = true;
    else {
      shown = mine;
      set(({ load: now }) => ({ load: kind === 'full' || now === 'full' ? 'full' : 'quiet' }));
    }
    const [list, others, plan, read] = await readBoard(kind, query, pages);
    if (kind === 'background') isInBackground = false;
    const isNewest = mine > counted;
    // While nothing is on show, an older answer is better than none: companies may join faster than the list is read.
    const isCurrent = get().query === query && (isNewest || get().load === 'full');
    const end = () => {
      if (mine === shown) set({ load: null });
    };
    if (!isCurrent) return end();
    if (plan.error === undefined) {
      figuresOf = query.agentId;
      set({ todayPlan: plan.data });
    } else if (figuresOf !== query.agentId) set({ todayPlan: null });
    if (list.error !== undefined) {
      if (companiesOf !== query.agentId) set(({ data }) => ({ data: data && withoutCompanies(data) }));
      if (isNewest && isAsked) {
        set({ failure: list });
        showGlobalErrorNotice(list, { fallback: LOAD_FAILURE });
      }
      return end();
    }
    counted = Math.max(counted, mine);
    companiesOf = query.agentId;
    takeAnswer(board, still, {
      list: list.data,
      pages: turned.renew(read),
      everybody: others?.error === undefined ? others?.data.agents : undefined,
      isAsked: isAsked || get().load === 'full',
    });
    const { data } = get();
    const next = data && (query.agentId === null ? firstStatus.next(data, query) : pageBefore(data, query));
    // Whichever load was waited for, this is its answer.
    if (!next) return set({ load: null });
    // Pages that were turned belong to the former question.
    set({ query: next, ...(next.agentId === null ? { pages: {}, turning: [] } : {}) });
    return load(next.agentId === null ? 'full' : 'page');
  }

  return {
    load,
    /** Answers that are still on their way tell how it was before. */
    refresh: () => {
      counted = asked;
      return load('quiet');
    },
    /** Another question: what belonged to the former one goes. */
    ask: (query: BoardQuery, more: Partial<BoardState> = {}) => {
      const { agentId, filter, search } = get().query;
      const isPage = query.agentId === agentId && query.filter === filter && query.search === search;
      const fresh = isPage ? {} : { selected: NOBODY, unlistedSelectable: 0, pages: {}, turning: [] };
      set({ query, left: null, heldOrder: null, ...fresh, ...more });
      return load(isPage ? 'page' : 'full');
    },
    turnGroup: turned.turn,
  };
}
export type Loads = ReturnType<typeof createLoads>;
