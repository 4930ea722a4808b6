import type { StoreApi } from 'zustand';
import { showGlobalToast } from '@/design/theme';
import { getOutreachWorkbench } from '../../calls/workbench';
import { keepRecords } from './answer';
import type { GroupPage, GroupPages } from './groups';
import type { Stillness } from './hold-still';
import { groupRequest, pagesOf, type BoardQuery } from './query';
import type { BoardState } from './state';

type PageAnswer = { end: 'read'; page: GroupPage } | { end: 'gone' } | { end: 'failed' };

/** A page of one assistant; where it has become empty, the last one that is not. */
async function readGroupPage(query: BoardQuery, agentId: number, page: number): Promise<PageAnswer> {
  const answer = await getOutreachWorkbench(...groupRequest(query, agentId, page));
  if (answer.error !== undefined) return { end: 'failed' };
  const { items, total } = answer.data;
  if (items.length) return { end: 'read', page: { page, members: items, total } };
  const last = pagesOf(total);
  return last > 1 && last < page ? readGroupPage(query, agentId, last) : { end: 'gone' };
}

async function readPages(query: BoardQuery, pages: GroupPages) {
  const turned = Object.entries(pages).flatMap(([id, page]) => (page ? [[Number(id), page] as const] : []));
  return Promise.all(
    turned.map(async ([id, before]) => {
      const answer = await readGroupPage(query, id, before.page);
      return { id, before, answer };
    }),
  );
}

/** Assistants whose companies the user has turned the pages of. */
export function createTurnedPages({ getState: get, setState: set }: StoreApi<BoardState>, still: Stillness) {
  return {
    read: readPages,

    /** Pages that were turned meanwhile, or could not be read, stay as they are. */
    renew(read: Awaited<ReturnType<typeof readPages>>): GroupPages {
      const pages = { ...get().pages };
      for (const { id, before, answer } of read) {
        if (pages[id] !== before || answer.end === 'failed') continue;
        if (answer.end === 'gone') delete pages[id];
        else
          pages[id] = {
            ...answer.page,
            members: keepRecords(still.settle(answer.page.members, before.members), before.members),
          };
      }
      return pages;
    },

    async turn(agentId: number, page: number): Promise<void> {
      const { query, pages, turning } = get();
      if (turning.includes(agentId)) return;
      if (page <= 1) return set({ pages: { ...pages, [agentId]: undefined } });
      set({ turning: [...turning, agentId] });
      const answer = await readGroupPage(query, agentId, page);
      if (get().query !== query) return;
      set((now) => ({
        turning: now.turning.filter((id) => id !== agentId),
        ...(answer.end === 'failed'
          ? {}
          : { pages: { ...now.pages, [agentId]: answer.end === 'read' ? answer.page : undefined } }),
      }));
      if (answer.end === 'failed') showGlobalToast('加载失败，请重试', 'error');
    },
  };
}
