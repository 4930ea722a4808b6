import { toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { showGlobalToast } from '@/design/theme';
import { getOutreachWorkbench } from '../../calls/workbench';
import type { OutreachPoolMember } from '../../model/member';
import { memberSelectionKey } from '../model/member-key';
import { visibleMembers } from './groups';
import { listRequest, type BoardQuery } from './query';
import { withMembers, isSelectable, withoutTexts, type SelectionRules } from './selection';
import type { Board } from './state';

const PAGE_SIZE = 200;

/** Reads all companies that match the query, without mail texts. */
export async function readAllMembers(
  query: BoardQuery,
  signal = new AbortController().signal,
): Promise<ApiResult<OutreachPoolMember[]>> {
  const members: OutreachPoolMember[] = [];
  for (let page = 1; ; page += 1) {
    const [request, filter] = listRequest(query, { page, pageSize: PAGE_SIZE });
    const { perAgentLimit: _, ...unlimitedRequest } = request;
    const response = await getOutreachWorkbench(unlimitedRequest, filter, signal);
    if (response.error !== undefined) return response;
    const { data, status } = response;
    members.push(...data.items.map(withoutTexts));
    if (!data.has_more || !data.items.length || signal.aborted) return { data: members, status };
  }
}

export function createSelectAll({ store, batch, refresh }: Pick<Board, 'store' | 'batch' | 'refresh'>) {
  const { getState: get, setState: set } = store;
  let running: AbortController | null = null;
  const abort = () => {
    running?.abort();
    running = null;
    if (get().isSelectingAll) set({ isSelectingAll: false });
  };
  return {
    abort,
    /**
     * Reloads the selected companies. Those on other pages may have changed since they were selected. Returns false
     * if they could not be read.
     */
    refreshSelected: async (): Promise<boolean> => {
      const { data: before, query } = get();
      await refresh();
      const { data, pages, selected } = get();
      if (!data || data === before || get().query !== query) return false;
      const keyOf = (member: OutreachPoolMember) => memberSelectionKey(member, query.agentId);
      const visibleKeys = new Set(visibleMembers(data, query, pages).map(keyOf));
      if ([...selected.keys()].every((key) => visibleKeys.has(key))) return true;
      const all = await readBefore(() => readAllMembers(query));
      if (all.error !== undefined) return false;
      const latest = new Map(all.data.map((member) => [keyOf(member), member]));
      set((state) => ({
        selected: new Map(
          [...state.selected.keys()].flatMap((key) => {
            const member = latest.get(key);
            return member ? [[key, member]] : [];
          }),
        ),
      }));
      return true;
    },
    run: async (rules: () => SelectionRules) => {
      if (batch.getState().isRunning || running) return;
      const { query } = get();
      const controller = new AbortController();
      running = controller;
      set({ isSelectingAll: true });
      let failure = '';
      try {
        const members = await readAllMembers(query, controller.signal);
        if (controller.signal.aborted) return;
        const selectable =
          members.error === undefined && members.data.filter((member) => isSelectable(member, rules()));
        if (selectable)
          set(({ selected, data }) => ({
            unlistedSelectable: selectable.length - (data?.selectableTotal ?? 0),
            selected: withMembers(selected, selectable, query.agentId),
          }));
        else failure = '加载全部潜客失败，请稍后重试';
      } catch (error) {
        if (!controller.signal.aborted)
          failure = toUserMessage(error, { fallback: '加载全部潜客失败' }).message;
      } finally {
        if (running === controller) abort();
      }
      if (failure) showGlobalToast(failure, 'error');
    },
  };
}
