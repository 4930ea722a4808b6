import { useVirtualizer } from '@tanstack/react-virtual';
import { useCallback, useLayoutEffect, useRef, type RefObject } from 'react';
import type { CompanyListEntry } from './entries';

/** Rendered until the height of the list is known. */
const INITIAL_COUNT = 12;
const HEADER_HEIGHT = 44;
const DEFAULT_ROW_HEIGHT = 150;

/** The median row height by `rowLayoutKey`. A wrong estimate would move the list while scrolling. */
const rowHeights = new Map<string, number>();
export const estimatedRowHeight = (rowLayoutKey: string): number =>
  rowHeights.get(rowLayoutKey) ?? DEFAULT_ROW_HEIGHT;

function measureRowHeight(rowLayoutKey: string, list: HTMLElement | null): void {
  const rows = [...(list?.querySelectorAll<HTMLElement>(':scope > [data-company]') ?? [])];
  const heights = rows.map(({ offsetHeight }) => offsetHeight).toSorted((a, b) => a - b);
  const middle = heights[heights.length >> 1];
  if (middle) rowHeights.set(rowLayoutKey, middle);
}

interface VirtualRowsInputs {
  entries: readonly CompanyListEntry[];
  isOn: boolean;
  /** Identifies the row layout; each has its own height. */
  rowLayoutKey: string;
  list: RefObject<HTMLElement | null>;
  scroller: RefObject<HTMLElement | null>;
}

/** Selects the entries of a long list to render: the visible ones and some around them. */
export function useVirtualRows({ entries, isOn, rowLayoutKey, list, scroller }: VirtualRowsInputs) {
  const virtual = useVirtualizer({
    count: entries.length,
    enabled: isOn,
    getScrollElement: () => scroller.current,
    // Stable: a new function would recompute the layout of all entries.
    getItemKey: useCallback((index: number) => entries[index]?.key ?? index, [entries]),
    estimateSize: (index) =>
      entries[index]?.type === 'company' ? estimatedRowHeight(rowLayoutKey) : HEADER_HEIGHT,
    overscan: 6,
  });
  const lastEstimate = useRef(estimatedRowHeight(rowLayoutKey));
  useLayoutEffect(() => {
    measureRowHeight(rowLayoutKey, list.current);
    const estimate = estimatedRowHeight(rowLayoutKey);
    // Recomputes the layout only if necessary, because there may be thousands of rows.
    if (lastEstimate.current === estimate) return;
    lastEstimate.current = estimate;
    virtual.measure();
  }, [virtual, rowLayoutKey, isOn, list]);
  const items = virtual.getVirtualItems();
  const [first, last] = [items[0], items.at(-1)];
  return {
    from: first?.index ?? 0,
    to: last ? last.index + 1 : INITIAL_COUNT,
    /** Height of the entries above and below in px. */
    above: first?.start ?? 0,
    below: last ? virtual.getTotalSize() - last.end : 0,
    /** Ref for each rendered entry. */
    measureRow: virtual.measureElement,
  };
}
