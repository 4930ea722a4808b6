import { toUserMessage } from '@/core/errors';
import { showGlobalToast } from '@/design/theme';
import { getOutreachWorkbench } from '../../calls/workbench';
import type { OutreachPoolMember } from '../../model/member';
import { listRequest, type BoardQuery } from './query';
import { added, isSelectable, withoutTexts, type SelectionRules } from './selection';
import type { Board } from './state';

const PAGE_SIZE = 200;

/** Every company that fits the query; null when one of the pages could not be read. */
async function readAll(query: BoardQuery, signal: AbortSignal): Promise<OutreachPoolMember[] | null> {
  const members: OutreachPoolMember[] = [];
  for (let page = 1; ; page += 1) {
    const [request, filter] = listRequest(query, { page, pageSize: PAGE_SIZE });
    const { perAgentLimit: _, ...whole } = request;
    // oxlint-disable-next-line no-await-in-loop -- each page says whether there is another one
    const answer = await getOutreachWorkbench(whole, filter, signal);
    if (answer.error !== undefined || signal.aborted) return null;
    const { data } = answer;
    members.push(...data.items.map(withoutTexts));
    if (!data.has_more || !data.items.length) return members;
  }
}

export function createSelectAll({ store, batch }: Pick<Board, 'store' | 'batch'>) {
  const { getState: get, setState: set } = store;
  let running: AbortController | null = null;
  const abort = () => {
    running?.abort();
    running = null;
    if (get().isSelectingAll) set({ isSelectingAll: false });
  };
  return {
    abort,
    run: async (rules: () => SelectionRules) => {
      if (batch.getState().isRunning || running) return;
      const { query } = get();
      const mine = new AbortController();
      running = mine;
      set({ isSelectingAll: true });
      let failure = '';
      try {
        const members = await readAll(query, mine.signal);
        if (mine.signal.aborted) return;
        const found = members?.filter((member) => isSelectable(member, rules()));
        if (found)
          set(({ selected, data }) => ({
            unlistedSelectable: found.length - (data?.selectableTotal ?? 0),
            selected: added(selected, found, query.agentId),
          }));
        else failure = '加载全部潜客失败，请稍后重试';
      } catch (error) {
        if (!mine.signal.aborted) failure = toUserMessage(error, { fallback: '加载全部潜客失败' }).message;
      } finally {
        if (running === mine) abort();
      }
      if (failure) showGlobalToast(failure, 'error');
    },
  };
}
