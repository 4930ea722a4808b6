import { useVirtualizer } from '@tanstack/react-virtual';
import {
  useCallback,
  useLayoutEffect,
  useRef,
  type KeyboardEvent,
  type ReactNode,
  type RefObject,
} from 'react';
import type { CompanyListEntry } from './entries';
import styles from './rows.module.css';
import { useProgressiveRows } from './use-progressive-rows';

/** Up to this length all entries are rendered, so that the browser's search finds them. */
const MAX_UNVIRTUALIZED = 60;
/** Initially rendered entries of a long list, until its height is known. */
const INITIAL_COUNT = 12;
const HEADER_HEIGHT = 44;
const DEFAULT_ROW_HEIGHT = 150;
const NONE: readonly CompanyListEntry[] = [];

/** The median row height by `rowLayoutKey`. A wrong estimate would move the list while scrolling. */
const rowHeights = new Map<string, number>();

function measureRowHeight(rowLayoutKey: string, list: HTMLElement | null): void {
  const rows = [...(list?.querySelectorAll<HTMLElement>(':scope > [data-company]') ?? [])];
  const heights = rows.map(({ offsetHeight }) => offsetHeight).toSorted((a, b) => a - b);
  const middle = heights[heights.length >> 1];
  if (middle) rowHeights.set(rowLayoutKey, middle);
}

const ROW = '[role=listitem]';
/** Focusable elements that each row has once: its checkbox and the row itself. */
const TARGETS = ['input[type=checkbox]', '[role=button]'];

/** Moves the focus between rows with the up and down keys, skipping the controls inside. */
function moveByRow(event: KeyboardEvent<HTMLElement>): void {
  const isDown = event.key === 'ArrowDown';
  if ((!isDown && event.key !== 'ArrowUp') || event.defaultPrevented) return;
  const row = (event.target as Element).closest(ROW);
  const target = TARGETS.find((kind) => row?.querySelector(kind) === event.target);
  if (!row || !target) return;
  event.preventDefault();
  const step = isDown ? 'nextElementSibling' : 'previousElementSibling';
  let next = row[step];
  while (next && !next.querySelector(target)) next = next[step];
  next?.querySelector<HTMLElement>(target)?.focus();
}

interface ListEntriesProps {
  entries: readonly CompanyListEntry[];
  /** Identifies the row layout; each has its own height. */
  rowLayoutKey: string;
  scroller: RefObject<HTMLElement | null>;
  /** Index of the first visible entry when the list appears. */
  firstVisible: number;
  renderEntry: (entry: CompanyListEntry) => ReactNode;
}

/** Renders the entries. Long lists are virtualized: the other entries are replaced by padding. */
export function ListEntries({
  entries,
  rowLayoutKey,
  scroller,
  firstVisible,
  renderEntry,
}: ListEntriesProps) {
  const isLong = entries.length > MAX_UNVIRTUALIZED;
  const list = useRef<HTMLDivElement>(null);
  // Runs before the virtualizer below reads its first estimates.
  useLayoutEffect(() => measureRowHeight(rowLayoutKey, list.current), [rowLayoutKey, isLong]);
  const virtual = useVirtualizer({
    count: entries.length,
    enabled: isLong,
    getScrollElement: () => scroller.current,
    // Stable: a new function would recompute the layout of all entries.
    getItemKey: useCallback((index: number) => entries[index]?.key ?? index, [entries]),
    estimateSize: (index) =>
      entries[index]?.type === 'company'
        ? (rowHeights.get(rowLayoutKey) ?? DEFAULT_ROW_HEIGHT)
        : HEADER_HEIGHT,
    overscan: 6,
  });
  // Recomputes the layout only if the estimate changed, because there may be thousands of rows.
  const estimate = rowHeights.get(rowLayoutKey) ?? DEFAULT_ROW_HEIGHT;
  const lastEstimate = useRef(estimate);
  useLayoutEffect(() => {
    const newEstimate = rowHeights.get(rowLayoutKey) ?? DEFAULT_ROW_HEIGHT;
    if (lastEstimate.current === newEstimate) return;
    lastEstimate.current = newEstimate;
    virtual.measure();
  }, [virtual, rowLayoutKey, isLong]);

  const visibleCount = Math.ceil(window.innerHeight / estimate) + 1;
  const renderedCount = useProgressiveRows(isLong ? NONE : entries, visibleCount, firstVisible);
  const virtualItems = virtual.getVirtualItems();
  const [first, last] = [virtualItems[0], virtualItems.at(-1)];
  const from = isLong ? (first?.index ?? 0) : 0;
  const to = isLong ? (last ? last.index + 1 : INITIAL_COUNT) : renderedCount;
  const above = isLong ? (first?.start ?? 0) : 0;
  const below = isLong && last ? virtual.getTotalSize() - last.end : 0;
  return (
    // The rows are the controls; the list only moves the focus.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      ref={list}
      className={styles.entries}
      role="list"
      aria-label="潜客"
      onKeyDown={moveByRow}
      style={{ paddingTop: above, paddingBottom: below }}
    >
      {entries.slice(from, to).map((entry, index) => (
        <div
          key={entry.key}
          ref={isLong ? virtual.measureElement : undefined}
          role="listitem"
          data-index={from + index}
          data-company={entry.type === 'company' || undefined}
        >
          {renderEntry(entry)}
        </div>
      ))}
    </div>
  );
}
