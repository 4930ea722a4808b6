import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../../model/workbench';
import { mergeBoardPage } from './board-data';
import { arrangeGroups, type GroupPages } from './groups';
import { isStillRemoved, type ListFreeze } from './list-freeze';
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
  { list, pages: newPages, allAgents, isRequestedByUser }: BoardResponse,
): void {
  const {
    query,
    previousView,
    data: oldData,
    selected,
    frozenOrder,
    pages,
    removedMember,
  } = store.getState();
  const frozenData = !isRequestedByUser && freeze.isFrozen() ? oldData : null;
  const items = frozenData ? [...freeze.keepPositions(list.items, frozenData.members)] : list.items;
  const data = mergeBoardPage({ ...list, items }, oldData, query.agentId, allAgents ?? oldData?.agents ?? []);
  // After the user has changed the page or the assistant, `query` no longer describes the old data.
  const oldView = previousView ?? (isRequestedByUser ? null : { query, pages });
  const before = oldData && oldView && { data: oldData, ...oldView };
  const removed = frozenData && (freeze.findRemovedMember(frozenData, data) ?? removedMember);
  store.setState({
    data,
    previousView: null,
    pages: newPages,
    frozenOrder:
      frozenData && arrangeGroups(frozenData, query, pages, frozenOrder).map(({ agent }) => agent.agent_id),
    removedMember: removed && isStillRemoved(removed, data) ? removed : null,
    selected: refreshSelection(selected, { data, query, pages: newPages }, before),
  });
  if (typeof list.unread_reply_count === 'number')
    getProps().onUnreadReplyCountChange(list.unread_reply_count);
}
