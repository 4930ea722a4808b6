import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../../model/workbench';
import { readAnswer } from './answer';
import { arrangeGroups, type GroupPages } from './groups';
import type { Stillness } from './hold-still';
import { renewed } from './selection';
import type { Board } from './state';

interface Answer {
  list: OutreachWorkbenchPage;
  /** Those that the user has turned. */
  pages: GroupPages;
  /** All assistants, where they were asked for beside a single one. */
  everybody: readonly OutreachWorkbenchAgent[] | undefined;
  /** The user has asked for it, and it may move whatever it likes. */
  isAsked: boolean;
}

/** Puts an answer on the board. What comes by itself moves nothing under the user's hand. */
export function takeAnswer(
  { store, host }: Pick<Board, 'store' | 'host'>,
  still: Stillness,
  { list, pages: read, everybody, isAsked }: Answer,
): void {
  const { query, data: before, selected, heldOrder, pages, left } = store.getState();
  const held = !isAsked && still.isHeld() ? before : null;
  const items = held ? [...still.settle(list.items, held.members)] : list.items;
  const data = readAnswer({ ...list, items }, before, query.agentId, everybody ?? before?.agents ?? []);
  const sameView = before && !isAsked ? { data: before, query, pages } : null;
  store.setState({
    data,
    pages: read,
    failure: null,
    heldOrder: held && arrangeGroups(held, query, pages, heldOrder).map(({ agent }) => agent.agent_id),
    left: held && (still.whoLeft(held, data) ?? left),
    selected: renewed(selected, { data, query, pages: read }, sameView),
  });
  if (typeof list.unread_reply_count === 'number') host().onUnreadReplyCountChange?.(list.unread_reply_count);
}
