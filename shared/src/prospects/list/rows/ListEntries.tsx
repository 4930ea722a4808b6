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
import { useRowsByAndBy } from './use-rows-by-and-by';

/** A page and its related companies are soon drawn whole, so that the browser's own search finds them. */
const ALL_DRAWN_UP_TO = 60;
/** Of a long list, until it is known how many rows there is room for. */
const AT_FIRST = 12;
const HEADER_HEIGHT = 44;
const FIRST_GUESS = 150;
const NONE: readonly CompanyListEntry[] = [];

/** The usual height of a row in each arrangement. A guess that is off moves the list while it scrolls. */
const usualHeights = new Map<string, number>();

function learnHeight(arrangement: string, list: HTMLElement | null): void {
  const rows = [...(list?.querySelectorAll<HTMLElement>(':scope > [data-company]') ?? [])];
  const heights = rows.map(({ offsetHeight }) => offsetHeight).toSorted((a, b) => a - b);
  const middle = heights[heights.length >> 1];
  if (middle) usualHeights.set(arrangement, middle);
}

const ROW = '[role=listitem]';
/** What a row has one of: its box to tick, and the row itself. */
const TARGETS = ['input[type=checkbox]', '[role=button]'];

/** Up and down lead from row to row, past what stands in them. */
function moveByRow(event: KeyboardEvent<HTMLElement>): void {
  const isDown = event.key === 'ArrowDown';
  if ((!isDown && event.key !== 'ArrowUp') || event.defaultPrevented) return;
  const here = (event.target as Element).closest(ROW);
  const target = TARGETS.find((kind) => here?.querySelector(kind) === event.target);
  if (!here || !target) return;
  event.preventDefault();
  const step = isDown ? 'nextElementSibling' : 'previousElementSibling';
  let next = here[step];
  while (next && !next.querySelector(target)) next = next[step];
  next?.querySelector<HTMLElement>(target)?.focus();
}

interface ListEntriesProps {
  entries: readonly CompanyListEntry[];
  /** Names how rows are arranged: each arrangement has its own height. */
  arrangement: string;
  scroller: RefObject<HTMLElement | null>;
  /** The first entry in sight when the list appears. */
  top: number;
  draw: (entry: CompanyListEntry) => ReactNode;
}

/** The entries of the list; of a long one only those near the window, between two spaces that stand for the others. */
export function ListEntries({ entries, arrangement, scroller, top, draw }: ListEntriesProps) {
  const isLong = entries.length > ALL_DRAWN_UP_TO;
  const list = useRef<HTMLDivElement>(null);
  // Before the virtual list asks for its first guesses, below.
  useLayoutEffect(() => learnHeight(arrangement, list.current), [arrangement, isLong]);
  const virtual = useVirtualizer({
    count: entries.length,
    enabled: isLong,
    getScrollElement: () => scroller.current,
    // The same function for the same entries: another one makes it lay out all of them anew.
    getItemKey: useCallback((index: number) => entries[index]?.key ?? index, [entries]),
    estimateSize: (index) =>
      entries[index]?.type === 'company' ? (usualHeights.get(arrangement) ?? FIRST_GUESS) : HEADER_HEIGHT,
    overscan: 6,
  });
  // All rows are laid out anew only for another guess: there may be thousands.
  const guess = usualHeights.get(arrangement) ?? FIRST_GUESS;
  const laidOutWith = useRef(guess);
  useLayoutEffect(() => {
    const known = usualHeights.get(arrangement) ?? FIRST_GUESS;
    if (laidOutWith.current === known) return;
    laidOutWith.current = known;
    virtual.measure();
  }, [virtual, arrangement, isLong]);

  const room = Math.ceil(window.innerHeight / guess) + 1;
  const drawn = useRowsByAndBy(isLong ? NONE : entries, room, top);
  const near = virtual.getVirtualItems();
  const [first, last] = [near[0], near.at(-1)];
  const from = isLong ? (first?.index ?? 0) : 0;
  const to = isLong ? (last ? last.index + 1 : AT_FIRST) : drawn;
  const above = isLong ? (first?.start ?? 0) : 0;
  const below = isLong && last ? virtual.getTotalSize() - last.end : 0;
  return (
    // The rows are the controls; the list only passes the focus on.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      ref={list}
      className={styles.entries}
      role="list"
      aria-label="潜客"
      onKeyDown={moveByRow}
      style={{ paddingTop: above, paddingBottom: below }}
    >
      {entries.slice(from, to).map((entry, at) => (
        <div
          key={entry.key}
          ref={isLong ? virtual.measureElement : undefined}
          role="listitem"
          data-index={from + at}
          data-company={entry.type === 'company' || undefined}
        >
          {draw(entry)}
        </div>
      ))}
    </div>
  );
}
