import type { ApiResult } from '@/core/http';
import { showGlobalToast } from '@/design/theme';
import { getOutreachWorkbench } from '../../calls/workbench';
import type { OutreachPoolMember } from '../../model/member';
import { memberSelectionKey } from '../model/member-key';
import { listRequest, type BoardQuery } from './query';
import { withMembers, isSelectable, withoutTexts } from './selection';
import type { Board } from './state';

const PAGE_SIZE = 200;

/** Reads all companies that match the query, without mail texts. */
export async function readAllMembers(
  query: BoardQuery,
  signal?: AbortSignal,
): Promise<ApiResult<OutreachPoolMember[]>> {
  const members: OutreachPoolMember[] = [];
  for (let page = 1; ; page += 1) {
    const [request, filter] = listRequest(query, { page, pageSize: PAGE_SIZE });
    const { perAgentLimit: _, ...unlimitedRequest } = request;
    const response = await getOutreachWorkbench(unlimitedRequest, filter, signal);
    if (response.error !== undefined) return response;
    const { data, status } = response;
    members.push(...data.items.map(withoutTexts));
    if (!data.has_more || !data.items.length || signal?.aborted) return { data: members, status };
  }
}

export function createSelectAll({ store, batch, getProps }: Pick<Board, 'store' | 'batch' | 'getProps'>) {
  const { getState: get, setState: set } = store;
  let running: AbortController | null = null;
  const abort = () => {
    running?.abort();
    running = null;
    if (get().isSelectingAll) set({ isSelectingAll: false });
  };
  return {
    abort,
    run: async () => {
      if (batch.getState().isRunning || running) return;
      const { query } = get();
      const controller = new AbortController();
      running = controller;
      set({ isSelectingAll: true });
      const deselected = new Set<string>();
      const stopWatching = store.subscribe(({ selected }, { selected: previous }) => {
        for (const key of previous.keys()) if (!selected.has(key)) deselected.add(key);
      });
      const members = await readAllMembers(query, controller.signal);
      stopWatching();
      if (controller.signal.aborted) return;
      running = null;
      set({ isSelectingAll: false });
      if (members.error !== undefined) return showGlobalToast('加载全部潜客失败，请稍后重试', 'error');
      const selectable = members.data.filter((member) => isSelectable(member, getProps().isReadOnly));
      set(({ selected, data }) => ({
        selectableTotalCorrection: selectable.length - (data?.selectableTotal ?? 0),
        selected: withMembers(
          selected,
          selectable.filter((member) => !deselected.has(memberSelectionKey(member))),
        ),
      }));
    },
  };
}
