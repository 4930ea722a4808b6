import { Suspense, useState, type FocusEvent, type HTMLAttributes, type KeyboardEvent } from 'react';
import { lazyPart } from '@/platform/lazy-part';
import { isDesktopHost } from '@/platform/platform';
import { isNewChat } from '@/navigation/new-chat';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ChatListRow } from './chat-rows';
import { ChatRow } from './ChatRow';
import styles from './chats.module.css';

const LongChatList = lazyPart(async () => (await import('./LongChatList')).default);
/** Shorter lists are drawn whole. */
const DRAWN_WHOLE = 100;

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

/** A caption without a chat below it says nothing. */
const isNeeded = (row: ChatListRow, at: number, rows: readonly ChatListRow[]): boolean =>
  row.rowType === 'conversation' || rows[at + 1]?.rowType === 'conversation';

interface ChatListProps {
  rows: readonly ChatListRow[];
  /** Follows the pointer. */
  hoverProps: Pick<HTMLAttributes<HTMLElement>, 'onPointerEnter' | 'onPointerLeave'>;
}

export function ChatList({ rows: given, hoverProps }: ChatListProps) {
  const rows = given.filter(isDrawn).filter(isNeeded);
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
    <div
      role="group"
      aria-label="对话"
      className={styles.list}
      onFocus={follow}
      onKeyDown={moveFocus}
      {...hoverProps}
    >
      {rows.length > DRAWN_WHOLE ? (
        <Suspense>
          <LongChatList rows={rows} draw={draw} />
        </Suspense>
      ) : (
        rows.map((row) => <div key={row.id}>{draw(row)}</div>)
      )}
    </div>
  );
}
