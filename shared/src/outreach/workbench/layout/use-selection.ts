import { useMemo } from 'react';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';
import { arrangeGroups, visibleMembers } from '../board/groups';
import { effectiveSelection, isAllVisible, isSelectable, type SelectionRules } from '../board/selection';
import { resolveWorkbenchSelectAllState } from '../model/counts';
import { useSharedBoardProps } from './shared-props';

/** The selected companies and the number of selectable ones. */
export function useSelection() {
  const { store } = useBoard();
  const { isReadOnly } = useSharedBoardProps();
  const selected = useBoardState((state) => state.selected);
  const busy = useBoardState((state) => state.isSelectingAll);
  const unlisted = useBoardState((state) => state.unlistedSelectable);
  const data = useBoardState((state) => state.data);
  const pages = useBoardState((state) => state.pages);
  const batchStatuses = useBatchRun((state) => state.statuses);
  return useMemo(() => {
    const { query } = store.getState();
    const rules: SelectionRules = { agentId: query.agentId, isReadOnly, batchStatuses };
    const members = effectiveSelection(selected, rules);
    const areAllVisible = data && isAllVisible(data, query, arrangeGroups(data, query, pages, null));
    const visibleCount = areAllVisible
      ? visibleMembers(data, query, pages).filter((member) => isSelectable(member, rules)).length
      : null;
    const counts = {
      selectedCount: members.length,
      totalSelectableCount: visibleCount ?? (data?.selectableTotal ?? 0) + unlisted,
    };
    return { members, ...counts, state: resolveWorkbenchSelectAllState({ busy, ...counts }) };
  }, [store, selected, busy, unlisted, data, pages, isReadOnly, batchStatuses]);
}
