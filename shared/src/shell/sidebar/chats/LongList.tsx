import { useVirtualizer } from '@tanstack/react-virtual';
import { use, useCallback, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { ScrollerContext } from '../frame/ScrollingBody';
import styles from './chats.module.css';

interface LongListProps<Row> {
  rows: readonly Row[];
  /** The expected height of a row; its real height is measured. */
  estimateHeight: (row: Row | undefined) => number;
  renderRow: (row: Row) => ReactNode;
}

/** Renders only the rows that are visible in the scrolling panel. */
export function LongList<Row extends { id: number | string }>({
  rows,
  estimateHeight,
  renderRow,
}: LongListProps<Row>) {
  const scroller = use(ScrollerContext);
  const box = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(0);
  // The height of the content above the list can change.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- the same value again changes nothing
  useLayoutEffect(() => setTop(box.current?.offsetTop ?? 0));
  // Draws the first rows at once, not only after the virtualizer has measured the panel.
  const [initialRect] = useState(() => ({ width: 0, height: scroller?.clientHeight ?? 0 }));
  const virtual = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller,
    estimateSize: (index) => estimateHeight(rows[index]),
    // Stable: a new function would recompute the layout of all rows.
    getItemKey: useCallback((index: number) => rows[index]?.id ?? index, [rows]),
    initialRect,
    overscan: 8,
    scrollMargin: top,
  });
  return (
    <div ref={box} className={styles.long} style={{ height: virtual.getTotalSize() }}>
      {virtual.getVirtualItems().map(({ key, index, start }) => {
        const row = rows[index];
        return row ? (
          <div
            key={key}
            ref={virtual.measureElement}
            data-index={index}
            className={styles.placed}
            style={{ translate: `0 ${start - top}px` }}
          >
            {renderRow(row)}
          </div>
        ) : null;
      })}
    </div>
  );
}
