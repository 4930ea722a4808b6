import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../../model/workbench';
import { mergeBoardPage } from './board-data';
import { arrangeGroups, type GroupPages } from './groups';
import type { ListFreeze } from './list-freeze';
import { refreshSelection } from './selection';
import type { Board } from './state';

interface BoardResponse {
  list: OutreachWorkbenchPage;
  /** Later pages that the user has opened, by assistant. */
  pages: GroupPages;
  /** Set if all assistants were loaded in addition to the selected one. */
  allAgents: readonly OutreachWorkbenchAgent[] | undefined;
  /** The user requested this load, so the list may be reordered. */
  isRequestedByUser: boolean;
}

/**
 * Applies a response to the board. Background updates do not reorder the list while the user is interacting with it.
 */
export function applyResponse(
  { store, getProps }: Pick<Board, 'store' | 'getProps'>,
  freeze: ListFreeze,
  { list, pages, allAgents, isRequestedByUser }: BoardResponse,
): void {
  const old = store.getState();
  const { query, data: oldData } = old;
  const isFrozen = oldData !== null && !isRequestedByUser && freeze.isFrozen();
  const items = isFrozen ? [...freeze.keepPositions(list.items, oldData.members)] : list.items;
  const data = mergeBoardPage({ ...list, items }, oldData, query.agentId, allAgents ?? oldData?.agents ?? []);
  // After the user has changed the page or the assistant, `query` no longer describes the old data.
  const oldView = old.previousView ?? (isRequestedByUser ? null : { query, pages: old.pages });
  store.setState({
    data,
    previousView: null,
    pages,
    selected: refreshSelection(
      old.selected,
      { data, query, pages },
      oldData && oldView && { data: oldData, ...oldView },
    ),
    frozenOrder: isFrozen
      ? arrangeGroups(oldData, query, old.pages, old.frozenOrder).map(({ agent }) => agent.agent_id)
      : null,
    removedMember: isFrozen ? freeze.updateRemovedMember(old.removedMember, oldData, data) : null,
  });
  if (typeof list.unread_reply_count === 'number')
    getProps().onUnreadReplyCountChange(list.unread_reply_count);
}
