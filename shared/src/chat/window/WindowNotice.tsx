import { LoadFailure, LoadingComponent } from '@/design/controls/loading';
import type { ChatMessage } from '@/conversation/types';
import { useFeed, type MessageFeed } from './model/message-feed';
import { SIDE_GAP, type WindowFlags } from './model/flags';
import styles from './window.module.css';

/** Comes in softly, so that a chat that is nearly there does not flicker. */
export const LoadingMessages = () => (
  <div className={styles.loading}>
    <LoadingComponent isModal={false} displayText="加载消息中..." />
  </div>
);

/** The list's own gap, and the line with the time. */
const ABOVE_WORDS = 56;
const firstOf = (messages: readonly ChatMessage[]) => (messages.length < 3 ? messages[0] : undefined);

interface FirstQuestionProps {
  feed: MessageFeed;
  isAsked: boolean;
  room: WindowFlags['room'];
}

/** Right after the start a message may be sent before the list is there to draw it. */
export function FirstQuestion({ feed, isAsked, room }: FirstQuestionProps) {
  const first = useFeed(feed, firstOf);
  return first?.type === 'USER' && (first.waiting || isAsked) ? (
    <div
      className={styles.firstQuestion}
      style={{ marginTop: room.above + ABOVE_WORDS, paddingRight: room.right + SIDE_GAP }}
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
