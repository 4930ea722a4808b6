import { useVirtualizer } from '@tanstack/react-virtual';
import { use, useLayoutEffect, useRef, useState, type FocusEvent, type KeyboardEvent } from 'react';
import { isDesktopHost } from '@/platform/platform';
import { isNewChat } from '../../navigation/new-chat';
import { useNavigationContext } from '../../navigation/navigation-store';
import { ScrollerContext } from '../frame/ScrollingBody';
import type { ChatListRow } from './chat-rows';
import { ChatRow } from './ChatRow';
import styles from './chats.module.css';

/** Shorter lists are drawn whole. */
const DRAWN_WHOLE = 100;
const HEADER_HEIGHT = 32;

function heightOf(row: ChatListRow | undefined): number {
  if (row?.rowType !== 'conversation') return HEADER_HEIGHT;
  return isDesktopHost() || row.item.agent_id ? 58 : 42;
}

/** The tab key reaches one chat, the arrow keys go from one to the next. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  const row = (event.target as Element).closest('[data-chat]');
  if (!step || row !== event.target) return;
  const rows = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-chat]')];
  const next = rows[rows.indexOf(row as HTMLElement) + step];
  if (!next) return;
  event.preventDefault();
  next.focus();
}

/** The desktop offers a new chat by its button alone, except where the chat has an agent. */
const isDrawn = (row: ChatListRow): boolean =>
  row.rowType === 'section-header' || !isDesktopHost() || !isNewChat(row.id) || Boolean(row.item.agent_id);

export function ChatList({ rows: given }: { rows: readonly ChatListRow[] }) {
  const rows = given.filter(isDrawn);
  const openId = useNavigationContext((state) => state.selectedConversationId);
  const [focused, setFocused] = useState<number | null>(null);
  const chats = rows.filter((row) => row.rowType === 'conversation');
  const stop = (chats.find(({ id }) => id === focused) ?? chats.find(({ id }) => id === openId) ?? chats[0])
    ?.id;
  const draw = (row: ChatListRow) =>
    row.rowType === 'section-header' ? (
      <h3 className={styles.caption}>{row.title}</h3>
    ) : (
      <ChatRow chat={row.item} isOpen={row.id === openId} isTabStop={row.id === stop} />
    );
  const follow = ({ target }: FocusEvent) => {
    const id = (target as HTMLElement).closest<HTMLElement>('[data-chat]')?.dataset['chat'];
    if (id) setFocused(Number(id));
  };
  return (
    // The rows are the controls; the list only passes the focus on.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div role="group" aria-label="对话" className={styles.list} onFocus={follow} onKeyDown={moveFocus}>
      {rows.length > DRAWN_WHOLE ? (
        <LongList rows={rows} draw={draw} />
      ) : (
        rows.map((row) => <div key={row.id}>{draw(row)}</div>)
      )}
    </div>
  );
}

interface LongListProps {
  rows: readonly ChatListRow[];
  draw: (row: ChatListRow) => React.ReactNode;
}

/** Draws only the rows in view of the panel that scrolls them. */
function LongList({ rows, draw }: LongListProps) {
  const scroller = use(ScrollerContext);
  const box = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(0);
  // What stands above the list may come and go.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- the same value again changes nothing
  useLayoutEffect(() => setTop(box.current?.offsetTop ?? 0));
  const virtual = useVirtualizer({
    count: rows.length,
    getScrollElement: () => scroller,
    estimateSize: (index) => heightOf(rows[index]),
    getItemKey: (index) => rows[index]?.id ?? index,
    overscan: 8,
    scrollMargin: top,
  });
  return (
    <div ref={box} className={styles.long} style={{ height: virtual.getTotalSize() }}>
      {virtual.getVirtualItems().map(({ key, index, start }) => {
        const row = rows[index];
        return row ? (
          <div key={key} className={styles.placed} style={{ translate: `0 ${start - top}px` }}>
            {draw(row)}
          </div>
        ) : null;
      })}
    </div>
  );
}
