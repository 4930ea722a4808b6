import { useRef, type KeyboardEvent, type ReactNode, type RefObject } from 'react';
import type { CompanyListEntry } from './entries';
import styles from './rows.module.css';
import { useProgressiveRows } from './use-progressive-rows';
import { estimatedRowHeight, useVirtualRows } from './use-virtual-rows';

/** Lists up to this length are rendered completely, in steps. */
const MAX_UNVIRTUALIZED = 60;
const NONE: readonly CompanyListEntry[] = [];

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
  const virtual = useVirtualRows({ entries, isOn: isLong, rowLayoutKey, list, scroller });
  const visibleCount = Math.ceil(window.innerHeight / estimatedRowHeight(rowLayoutKey)) + 1;
  const renderedCount = useProgressiveRows(isLong ? NONE : entries, visibleCount, firstVisible);
  const { from, to, above, below } = isLong ? virtual : { from: 0, to: renderedCount, above: 0, below: 0 };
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
          ref={isLong ? virtual.measureRow : undefined}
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
