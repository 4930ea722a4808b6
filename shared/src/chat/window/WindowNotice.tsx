import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import type { ChatMessage } from '@/conversation/types';
import { useFeed, type MessageFeed } from './model/message-feed';
import { SIDE_GAP, type WindowFlags } from './model/flags';
import styles from './window.module.css';

/** Fades in, so that a chat that loads fast does not flicker. */
export const LoadingMessages = () => (
  <div className={styles.loading}>
    <LoadingComponent isModal={false} displayText="加载消息中..." />
  </div>
);

/** The list's gap and the timestamp line, in px. */
const TOP_OFFSET = 56;
const firstOf = (messages: readonly ChatMessage[]) => (messages.length < 3 ? messages[0] : undefined);

interface FirstQuestionProps {
  feed: MessageFeed;
  isAnswering: boolean;
  room: WindowFlags['room'];
}

/** Shows the first message of a chat until the code of the message list has loaded. */
export function FirstQuestion({ feed, isAnswering, room }: FirstQuestionProps) {
  const first = useFeed(feed, firstOf);
  return first?.type === 'USER' && (first.waiting || isAnswering) ? (
    <div
      className={styles.firstQuestion}
      style={{ marginTop: room.above + TOP_OFFSET, paddingRight: room.right + SIDE_GAP }}
    >
      <p className={styles.words}>{first.message}</p>
    </div>
  ) : (
    <LoadingMessages />
  );
}

export const FailedMessages = ({ onRetry }: { onRetry?: (() => void) | undefined }) => (
  <LoadFailure fills text="加载消息失败" onRetry={onRetry} />
);
