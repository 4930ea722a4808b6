import {
  Suspense,
  useCallback,
  useDeferredValue,
  useRef,
  useState,
  type FocusEvent,
  type HTMLAttributes,
  type KeyboardEvent,
} from 'react';
import { lazyPart } from '@/platform/lazy-part';
import { useNavigationContext } from '@/navigation/navigation-context';
import type { ChatListRow } from './chat-rows';
import { ChatRow } from './ChatRow';
import styles from './chats.module.css';

export const LongChatList = lazyPart(async () => (await import('./LongChatList')).default);
/** Longer lists render only their visible rows. */
export const MAX_UNVIRTUALIZED_ROWS = 100;

/** Moves the focus between chats with the arrow keys; the tab key stops at only one of them. */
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

interface ChatListProps {
  rows: readonly ChatListRow[];
  /** Track whether the pointer is over the list. */
  hoverProps: Pick<HTMLAttributes<HTMLElement>, 'onPointerEnter' | 'onPointerLeave'>;
}

export function ChatList({ rows, hoverProps }: ChatListProps) {
  const openId = useNavigationContext((state) => state.selectedConversationId);
  const [focused, setFocused] = useState<number | null>(null);
  const hasFocus = useRef(false);
  /** A list that gets long renders its rows anew, and a removed element loses the focus without a blur event. */
  const keepFocus = useCallback((row: HTMLElement | null) => {
    if (hasFocus.current && document.activeElement === document.body) row?.focus({ preventScroll: true });
  }, []);
  // Deferred, so that the first rows stay until `LongChatList` is loaded.
  const isLong = useDeferredValue(rows.length > MAX_UNVIRTUALIZED_ROWS);
  const chats = rows.filter((row) => row.rowType === 'conversation');
  const tabStopId = (
    chats.find(({ id }) => id === focused) ??
    chats.find(({ id }) => id === openId) ??
    chats[0]
  )?.id;
  const renderRow = (row: ChatListRow) =>
    row.rowType === 'section-header' ? (
      <h3 className={styles.caption}>{row.title}</h3>
    ) : (
      <ChatRow
        ref={row.id === focused ? keepFocus : null}
        chat={row.item}
        isOpen={row.id === openId}
        isTabStop={row.id === tabStopId}
      />
    );
  const trackFocus = ({ target }: FocusEvent) => {
    const id = (target as HTMLElement).closest<HTMLElement>('[data-chat]')?.dataset['chat'];
    if (id) setFocused(Number(id));
    hasFocus.current = Boolean(id);
  };
  return (
    // The rows are the controls; the list only moves the focus between them.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      role="group"
      aria-label="对话"
      className={styles.list}
      onFocus={trackFocus}
      onBlur={() => void (hasFocus.current = false)}
      onKeyDown={moveFocus}
      {...hoverProps}
    >
      <Suspense>
        {isLong ? (
          <LongChatList rows={rows} renderRow={renderRow} />
        ) : (
          rows.slice(0, MAX_UNVIRTUALIZED_ROWS).map((row) => <div key={row.id}>{renderRow(row)}</div>)
        )}
      </Suspense>
    </div>
  );
}
