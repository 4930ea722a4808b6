import { ChevronDown } from 'lucide-react';
import { memo, useEffect, useState, type ReactNode } from 'react';
import type { ChatMessage, MessageId } from '@/conversation/types';
import { useChatView } from '../../chat-view';
import { listOf, numberOf, textOf } from '@/platform/text-of';
import { correctStart, readThinkingClock, secondsAt } from './thinking-clock';
import { Timeline } from './Timeline';
import styles from './thinking.module.css';

/** The count stands while the assistant waits for the user; a count of 0 keeps what was shown. */
function useThinkingSeconds(message: ChatMessage): number {
  const { seconds, since } = readThinkingClock(message);
  const [shown, setShown] = useState(() => {
    const now = Date.now();
    return secondsAt(correctStart({ seconds, since }, now), now);
  });
  useEffect(() => {
    const clock = correctStart({ seconds, since }, Date.now());
    const update = () => {
      const now = secondsAt(clock, Date.now());
      if (now) setShown(now);
    };
    update();
    if (since === null) return;
    const timer = setInterval(update, 1000);
    return () => clearInterval(timer);
  }, [seconds, since]);
  return shown;
}

/** What there is to say about the work, or else what a press does. */
function Label({ message, press = '' }: { message: ChatMessage; press?: string }) {
  const seconds = useThinkingSeconds(message);
  if (message.type === 'CANCELLED') return '已停止';
  return seconds ? `已思考（${seconds}秒）` : press;
}

export const showsThinking = ({ type, status, thinking }: ChatMessage): boolean =>
  type === 'CANCELLED' || (type === 'SYSTEM' && Boolean(textOf(status) || thinking));

/** Answers whose steps the user has folded. Rows far from the view are gone, and come back as they were left. */
const folded = new Set<MessageId>();

/** What the assistant did before it answered: a line that says how long, and the steps beneath it. */
export const ThinkingSection = memo(function ThinkingSection({
  message,
  isArriving,
  before,
}: {
  message: ChatMessage;
  isArriving: boolean;
  /** Stands first in the line. */
  before: ReactNode;
}) {
  const { exportMode } = useChatView();
  const { id } = message;
  const [isOpen, setIsOpen] = useState(() => exportMode || !folded.has(id));
  const toggle = () => {
    if (isOpen) folded.add(id);
    else folded.delete(id);
    setIsOpen(!isOpen);
  };
  const status = textOf(message.status);
  return (
    <section className={styles.section}>
      <div className={styles.head}>
        {before}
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
            <Label message={message} press={isOpen ? '收起' : '展开'} />
          </button>
        )}
      </div>
      {isOpen && status ? (
        <Timeline
          status={status}
          hasAnswer={textOf(message.message) !== ''}
          messageId={message.id}
          chatId={numberOf(message.chat_id)}
          interrupts={listOf(message.interrupts)}
          isWorking={message.type !== 'CANCELLED' && (isArriving || message.thinking === true)}
          isStopped={message.type === 'CANCELLED'}
          isArriving={isArriving}
        />
      ) : null}
    </section>
  );
});
