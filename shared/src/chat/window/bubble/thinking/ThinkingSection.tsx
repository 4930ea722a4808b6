import { ChevronDown } from 'lucide-react';
import { memo, useEffect, useState, type ReactNode } from 'react';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { useChatView } from '../../chat-view';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';
import { correctClock, readThinkingClock, secondsAt } from './thinking-clock';
import { Timeline } from './Timeline';
import styles from './thinking.module.css';

/** Counts the seconds of thinking. Pauses while the assistant waits for the user; a value of 0 keeps the last one. */
function useThinkingSeconds(message: ChatMessage): number {
  const { seconds, since } = readThinkingClock(message);
  const [visibleSeconds, setVisibleSeconds] = useState(() => {
    const now = Date.now();
    return secondsAt(correctClock({ seconds, since }, now), now);
  });
  useEffect(() => {
    const clock = correctClock({ seconds, since }, Date.now());
    const update = () => {
      const elapsed = secondsAt(clock, Date.now());
      if (elapsed) setVisibleSeconds(elapsed);
    };
    update();
    if (since === null) return;
    const timer = setInterval(update, 1000);
    return () => clearInterval(timer);
  }, [seconds, since]);
  return visibleSeconds;
}

/** Shows the duration or the state, otherwise the action of the button. */
function Label({ message, actionText = '' }: { message: ChatMessage; actionText?: string }) {
  const seconds = useThinkingSeconds(message);
  if (message.type === 'CANCELLED') return '已停止';
  return seconds ? `已思考（${seconds}秒）` : actionText;
}

export const showsThinking = ({ type, status, thinking }: ChatMessage): boolean =>
  type === 'CANCELLED' || (type === 'SYSTEM' && Boolean(textOrEmpty(status) || thinking));

/** Answers whose steps the user has collapsed. Module state, because rows are unmounted far from the viewport. */
const collapsed = new Set<MessageId>();

/** The assistant's working steps: a line with the duration, and the steps below it. */
export const ThinkingSection = memo(function ThinkingSection({
  message,
  isStreaming,
  leading,
}: {
  message: ChatMessage;
  isStreaming: boolean;
  /** First element of the line. */
  leading: ReactNode;
}) {
  const { exportMode, chatId } = useChatView();
  const { id } = message;
  const [isOpen, setIsOpen] = useState(() => exportMode || !collapsed.has(id));
  const toggle = () => {
    if (isOpen) collapsed.add(id);
    else collapsed.delete(id);
    setIsOpen(!isOpen);
  };
  const status = textOrEmpty(message.status);
  return (
    <section className={styles.section}>
      <div className={styles.head}>
        {leading}
        {exportMode ? (
          <span className={styles.label}>
            <Label message={message} />
          </span>
        ) : (
          <button
            type="button"
            className={styles.toggle}
            aria-expanded={isOpen}
            aria-label={isOpen ? '收起思考内容' : '展开思考内容'}
            onClick={toggle}
          >
            <ChevronDown size={12} aria-hidden />
            <Label message={message} actionText={isOpen ? '收起' : '展开'} />
          </button>
        )}
      </div>
      {isOpen && status ? (
        <Timeline
          status={status}
          hasAnswer={textOrEmpty(message.message) !== ''}
          messageId={message.id}
          chatId={message.chat_id ?? chatId}
          interrupts={listOrEmpty(message.interrupts)}
          isWorking={message.type !== 'CANCELLED' && (isStreaming || message.thinking === true)}
          isStopped={message.type === 'CANCELLED'}
          isStreaming={isStreaming}
        />
      ) : null}
    </section>
  );
});
