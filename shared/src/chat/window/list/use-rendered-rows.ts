/*
 * Each change of the document's selection is reduced to the first and last selected row, kept as
 * state. The returned extractor merges that span with the default range, and its identity changes
 * only when the span does.
 */
import { defaultRangeExtractor, type Range as RowRange } from '@tanstack/react-virtual';
import { useCallback, useEffect, useState, type RefObject } from 'react';

/**
 * Returns -1 for no node or a node outside the rows of this box.
 */
function findRowIndex(box: Element, node: Node | null): number {
  const row = (node instanceof Element ? node : node?.parentElement)?.closest<HTMLElement>('[data-index]');
  return row && box.contains(row) ? Number(row.dataset['index']) : -1;
}

/**
 * Renders the rows near the viewport and all rows with selected text: text of unmounted rows would be missing
 * in the copy.
 */
export function useRenderedRows(box: RefObject<HTMLDivElement | null>): (range: RowRange) => number[] {
  const [firstSelected, setFirstSelected] = useState(-1);
  const [lastSelected, setLastSelected] = useState(-1);
  useEffect(() => {
    const updateSelectedRows = () => {
      const selection = getSelection();
      const view = box.current;
      if (!selection || !view) return;
      // The anchor lies below the focus when the user selects upwards, hence the minimum and
      // maximum.
      const ends = [findRowIndex(view, selection.anchorNode), findRowIndex(view, selection.focusNode)];
      setFirstSelected(Math.min(...ends));
      setLastSelected(Math.max(...ends));
    };
    document.addEventListener('selectionchange', updateSelectedRows);
    return () => document.removeEventListener('selectionchange', updateSelectedRows);
  }, [box]);
  return useCallback(
    (range) => {
      const near = defaultRangeExtractor(range);
      if (firstSelected < 0) return near;
      const selected = Array.from(
        { length: lastSelected - firstSelected + 1 },
        (_, index) => firstSelected + index,
      );
      // A row can be both near and selected, so the set removes duplicates. The filter drops
      // indexes beyond a list that has become shorter.
      return [...new Set([...near, ...selected])]
        .filter((row) => row < range.count)
        .toSorted((a, b) => a - b);
    },
    [firstSelected, lastSelected],
  );
}
