import type { OutreachWorkbenchAgent, OutreachWorkbenchPage } from '../../model/workbench';
import { mergeBoardPage } from './board-data';
import { arrangeGroups, type GroupPages } from './groups';
import type { ListFreeze } from './list-freeze';
import { refreshSelection } from './selection';
import type { Board } from './state';

interface BoardResponse {
  list: OutreachWorkbenchPage;
  /** Further pages of single assistants. */
  pages: GroupPages;
  /** All assistants, if they were loaded besides the selected one. */
  allAgents: readonly OutreachWorkbenchAgent[] | undefined;
  /** The user requested this load, so the list may be reordered. */
  isRequestedByUser: boolean;
}

/**
 * Applies a response to the board. Background updates do not reorder the list while the user is interacting with it.
 */
export function applyResponse(
  { store, host }: Pick<Board, 'store' | 'host'>,
  freeze: ListFreeze,
  { list, pages: mergedPages, allAgents, isRequestedByUser }: BoardResponse,
): void {
  const { query, data: before, selected, frozenOrder, pages, removedMember } = store.getState();
  const frozenData = !isRequestedByUser && freeze.isFrozen() ? before : null;
  const items = frozenData ? [...freeze.keepPositions(list.items, frozenData.members)] : list.items;
  const data = mergeBoardPage({ ...list, items }, before, query.agentId, allAgents ?? before?.agents ?? []);
  const previousView = before && !isRequestedByUser ? { data: before, query, pages } : null;
  store.setState({
    data,
    pages: mergedPages,
    failure: null,
    frozenOrder:
      frozenData && arrangeGroups(frozenData, query, pages, frozenOrder).map(({ agent }) => agent.agent_id),
    removedMember: frozenData && (freeze.findRemovedMember(frozenData, data) ?? removedMember),
    selected: refreshSelection(selected, { data, query, pages: mergedPages }, previousView),
  });
  if (typeof list.unread_reply_count === 'number') host().onUnreadReplyCountChange?.(list.unread_reply_count);
}
