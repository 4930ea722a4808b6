import { useMemo } from 'react';
import { useBatchRun } from '../board/BatchRunProvider';
import { useBoard, useBoardState } from '../board/board-context';
import { arrangeGroups, shownMembers } from '../board/groups';
import { effectiveSelection, isAllShown, isSelectable, type SelectionRules } from '../board/selection';
import { resolveWorkbenchSelectAllState } from '../model/counts';
import { useBoardPlace } from './places';

/** Who is chosen, among how many. */
export function useChosen() {
  const { store } = useBoard();
  const { isReadOnly } = useBoardPlace();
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
    const isEverything = data && isAllShown(data, query, arrangeGroups(data, query, pages, null));
    const shown = isEverything
      ? shownMembers(data, query, pages).filter((member) => isSelectable(member, rules)).length
      : null;
    const counts = {
      selectedCount: members.length,
      totalSelectableCount: shown ?? (data?.selectableTotal ?? 0) + unlisted,
    };
    return { members, ...counts, state: resolveWorkbenchSelectAllState({ busy, ...counts }) };
  }, [store, selected, busy, unlisted, data, pages, isReadOnly, batchStatuses]);
}
