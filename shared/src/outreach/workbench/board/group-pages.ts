import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { getOutreachWorkbench } from '../../calls/workbench';
import { reuseRecords } from './board-data';
import type { GroupPage, GroupPages } from './groups';
import type { ListFreeze } from './list-freeze';
import { groupRequest, pageCountOf, type BoardQuery } from './query';
import type { BoardState } from './state';

export type ReadPages = Awaited<ReturnType<typeof readPages>>;
type GroupPageResult =
  | { status: 'read'; page: GroupPage }
  /** Only the first page is left, which the board's own list contains. */
  | { status: 'gone' }
  | { status: 'failed' };

/** Reads a page of one assistant; if it has become empty, the last non-empty one. */
async function readGroupPage(query: BoardQuery, agentId: number, page: number): Promise<GroupPageResult> {
  const result = await getOutreachWorkbench(...groupRequest(query, agentId, page));
  if (result.error !== undefined) return { status: 'failed' };
  const { items, total } = result.data;
  if (items.length) return { status: 'read', page: { page, members: items } };
  const last = pageCountOf(total);
  return last > 1 && last < page ? readGroupPage(query, agentId, last) : { status: 'gone' };
}

async function readPages(query: BoardQuery, pages: GroupPages) {
  const openPages = Object.entries(pages).flatMap(([id, page]) =>
    page ? [{ id: Number(id), before: page }] : [],
  );
  return Promise.all(
    openPages.map(async ({ id, before }) => ({
      id,
      before,
      result: await readGroupPage(query, id, before.page),
    })),
  );
}

/** Loads further pages of one assistant's companies while all assistants are shown. */
export function createGroupPages({ getState: get, setState: set }: StoreApi<BoardState>, freeze: ListFreeze) {
  return {
    read: readPages,

    /** Merges re-read pages. A page that the user has left meanwhile, or that failed to load, is not changed. */
    merge(read: ReadPages): GroupPages {
      const pages = { ...get().pages };
      for (const { id, before, result } of read) {
        if (pages[id] !== before || result.status === 'failed') continue;
        if (result.status === 'gone') delete pages[id];
        else
          pages[id] = {
            ...result.page,
            members: reuseRecords(freeze.keepPositions(result.page.members, before.members), before.members),
          };
      }
      return pages;
    },

    async open(agentId: number, page: number): Promise<void> {
      const { query, pages, loadingGroupIds } = get();
      if (loadingGroupIds.includes(agentId)) return;
      // The board's own list contains the first page.
      if (page <= 1) return set({ pages: { ...pages, [agentId]: undefined } });
      set({ loadingGroupIds: [...loadingGroupIds, agentId] });
      const result = await readGroupPage(query, agentId, page);
      if (get().query !== query) return;
      set((state) => ({
        loadingGroupIds: state.loadingGroupIds.filter((id) => id !== agentId),
        ...(result.status === 'failed'
          ? {}
          : { pages: { ...state.pages, [agentId]: result.status === 'read' ? result.page : undefined } }),
      }));
      if (result.status === 'failed') showGlobalToast('加载失败，请重试', 'error');
    },
  };
}
