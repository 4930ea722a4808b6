/*
 * Shows one role's conversation as a scrolling log. Rows from the state are grouped into display
 * items, and each becomes either a single message or a process card holding several rows. The
 * scroll position belongs to useFollowEnd, which supplies the refs, the event handlers and the two
 * ways to the end: a jump after sending, and the button shown while the log is not following.
 */
import { ArrowDown } from 'lucide-react';
import { useEffect, useMemo, type ReactNode } from 'react';
import { showAssistantLabelAfter, groupMessageRows, type DisplayItem } from '../rows/groups';
import type { EditRuntime } from '../runtime/create-edit-runtime';
import type { RoleState } from '../runtime/role-store';
import { AssistantIdentity, MessageRow, type MessageHandlers } from './messages/MessageRow';
import { ProcessCard } from './messages/ProcessCard';
import styles from './panel.module.css';
import { useFollowEnd } from './use-follow-end';

interface ConversationProps extends MessageHandlers {
  state: RoleState;
  /** Shown above the messages. */
  header: ReactNode;
  onLoadOlder: EditRuntime['loadOlder'];
}

/** The messages of the conversation; follows the newest one. */
export function Conversation({ state, header, onLoadOlder, ...handlers }: ConversationProps) {
  const { rows, journal, pendingRequest, loadingOlder, answering } = state;
  // Regroups only when `rows` is a new array, so the store must replace the array rather than
  // change it in place.
  const items = useMemo(() => groupMessageRows(rows), [rows]);
  const { box, content, isFollowing, goToEnd, glideToEnd, handlers: events } = useFollowEnd(items[0]?.key);
  // Sending scrolls to the end, wherever the user was reading.
  const pendingId = pendingRequest?.id;
  // Depends on the id, not the request object, so a new object with the same id does not scroll
  // again. goToEnd must keep its identity between renders, or a pending request would pull the
  // reader back down.
  useEffect(() => {
    if (pendingId) goToEnd();
  }, [pendingId, goToEnd]);

  const renderItem = (item: DisplayItem, index: number) => {
    // For the first item this passes undefined, as items[-1] does not exist.
    const hasName = showAssistantLabelAfter(items[index - 1]);
    if (item.kind === 'row') {
      const { row } = item;
      const isAnswering = row.kind === 'question' && answering.includes(row.callId);
      return <MessageRow key={item.key} {...{ row, hasName, isAnswering }} {...handlers} />;
    }
    return (
      <div key={item.key} className={styles.tools}>
        {hasName ? <AssistantIdentity time={item.rows[0]?.time ?? null} /> : null}
        <ProcessCard rows={item.rows} />
      </div>
    );
  };
  return (
    <div className={styles.conversation}>
      {/* oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- scrolled by the keyboard */}
      <div ref={box} className={styles.scroller} role="log" aria-label="对话" tabIndex={0} {...events}>
        <div ref={content} className={styles.items}>
          {header}
          {journal.hasMore ? (
            <button
              type="button"
              className={styles.older}
              disabled={loadingOlder}
              onClick={() => void onLoadOlder()}
            >
              {loadingOlder ? '正在加载…' : '加载更早的对话'}
            </button>
          ) : null}
          {items.map(renderItem)}
        </div>
      </div>
      {isFollowing ? null : (
        <button type="button" className={styles.latest} onClick={glideToEnd}>
          <ArrowDown size={14} aria-hidden /> 回到最新
        </button>
      )}
    </div>
  );
}
