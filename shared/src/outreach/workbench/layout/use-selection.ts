import { useMemo } from 'react';
import { useBoardState } from '../board/board-context';
import { effectiveSelection, findSelectable } from '../board/selection';
import { resolveWorkbenchSelectAllState } from '../model/counts';
import { useSharedBoardProps } from './shared-props';

/** The selected companies and the number of selectable ones. */
export function useSelection() {
  const { isReadOnly } = useSharedBoardProps();
  const selected = useBoardState((state) => state.selected);
  const busy = useBoardState((state) => state.isSelectingAll);
  const correction = useBoardState((state) => state.selectableTotalCorrection);
  const query = useBoardState((state) => state.query);
  const data = useBoardState((state) => state.data);
  const pages = useBoardState((state) => state.pages);
  return useMemo(() => {
    const members = effectiveSelection(selected, isReadOnly);
    const counts = {
      selectedCount: members.length,
      totalSelectableCount: data ? findSelectable({ data, query, pages }, correction, isReadOnly).total : 0,
    };
    return { members, ...counts, state: resolveWorkbenchSelectAllState({ busy, ...counts }) };
  }, [query, selected, busy, correction, data, pages, isReadOnly]);
}
