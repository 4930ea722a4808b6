import { useVirtualizer } from '@tanstack/react-virtual';
import { use, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { isDesktopHost } from '@/platform/platform';
import { ScrollerContext } from '../frame/ScrollingBody';
import type { ChatListRow } from './chat-rows';
import styles from './chats.module.css';

const HEADER_HEIGHT = 32;

function heightOf(row: ChatListRow | undefined): number {
  if (row?.rowType !== 'conversation') return HEADER_HEIGHT;
  return isDesktopHost() || row.item.agent_id ? 58 : 42;
}

interface LongChatListProps {
  rows: readonly ChatListRow[];
  /** The expected height of a row; its real height is measured. */
  estimateHeight?: (row: ChatListRow | undefined) => number;
  renderRow: (row: ChatListRow) => ReactNode;
}

/** Renders only the rows that are visible in the scrolling panel. */
export default function LongChatList({ rows, estimateHeight = heightOf, renderRow }: LongChatListProps) {
  const scroller = use(ScrollerContext);
  const box = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(0);
  // The height of the content above the list can change.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- the same value again changes nothing
  useLayoutEffect(() => setTop(box.current?.offsetTop ?? 0));
  const virtual = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller,
    estimateSize: (index) => estimateHeight(rows[index]),
    getItemKey: (index) => rows[index]?.id ?? index,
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
