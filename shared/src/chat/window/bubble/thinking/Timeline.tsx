import { Check } from 'lucide-react';
import { memo, useMemo } from 'react';
import { Spinner } from '@/design/controls/loading';
import { StreamMarkdownWrapper } from '@/design/markdown';
import { useIsPhone } from '@/design/theme';
import { resolveInterruptArrayIndex } from '@/conversation/interrupt-places';
import type { ChatInterrupt, MessageId } from '@/conversation/types';
import { InlineQuestion } from '../InlineQuestion';
import { isStatusFinished, readTimeline, type TimelineRow } from './status-text';
import styles from './thinking.module.css';

interface Props {
  /** The assistant's working steps as text; `readTimeline` parses them. */
  status: string;
  hasAnswer: boolean;
  messageId: MessageId;
  chatId: number;
  interrupts: readonly (ChatInterrupt | null)[];
  /** The assistant is working: the current step shows a spinner. */
  isWorking: boolean;
  /** The user stopped the answer, so the steps may be incomplete. */
  isStopped: boolean;
  isStreaming: boolean;
}

/** The assistant's working steps above an answer, with the questions it asked meanwhile. */
export const Timeline = memo(function Timeline({
  status,
  hasAnswer,
  messageId,
  chatId,
  interrupts,
  isWorking,
  isStopped,
  isStreaming,
}: Props) {
  const isPhone = useIsPhone();
  const rows = useMemo(() => readTimeline(status, hasAnswer), [status, hasAnswer]);
  if (!rows.length) return null;
  return (
    <div className={styles.timeline}>
      {/* Rows are only appended, so the index is a stable key. */}
      {rows.map((row, rowIndex) => {
        if (row.kind === 'step') {
          return <Step key={rowIndex} {...row} isWorking={isWorking} isStreaming={isStreaming} />;
        }
        if (row.kind === 'markdown') {
          return (
            <div key={rowIndex} className={styles.content}>
              <StreamMarkdownWrapper
                content={row.text}
                isVerySmallScreen={false}
                linkColorInput="var(--c-text-1)"
                fontSize={isPhone ? 14 : 16}
                deferMermaidRender={isStreaming}
              />
            </div>
          );
        }
        // The text counts only existing questions, the list also contains null entries.
        const index = resolveInterruptArrayIndex([...interrupts], row.displayIndex);
        const payload = index === null ? null : interrupts[index];
        return index !== null && payload ? (
          <InlineQuestion
            key={rowIndex}
            messageId={messageId}
            chatId={chatId}
            index={index}
            payload={payload}
          />
        ) : null;
      })}
      {isStatusFinished(status, hasAnswer) && !isStopped ? (
        <div className={styles.step}>
          <Mark state="done" />
          <div className={styles.title}>完成</div>
        </div>
      ) : null}
    </div>
  );
});

function Mark({ state }: { state: 'done' | 'working' | 'stopped' }) {
  return (
    <span className={styles.mark} data-state={state}>
      {state === 'working' ? <Spinner size={15} color="var(--c-text-3)" /> : null}
      {state === 'done' ? <Check size={9} strokeWidth={3} aria-hidden /> : null}
    </span>
  );
}

const Step = memo(function Step({
  title,
  detail,
  currentProgress,
  isActive,
  isWorking,
  isStreaming,
}: Extract<TimelineRow, { kind: 'step' }> & { isWorking: boolean; isStreaming: boolean }) {
  const state = isActive ? (isWorking ? 'working' : 'stopped') : 'done';
  return (
    <div className={styles.step}>
      <Mark state={state} />
      <div className={styles.words}>
        {title ? <div className={styles.title}>{title}</div> : null}
        {currentProgress ? (
          <div className={styles.live} data-pulse={isWorking || undefined}>
            {currentProgress}
          </div>
        ) : null}
        {detail ? (
          <div className={styles.detail}>
            <StreamMarkdownWrapper
              content={detail}
              isVerySmallScreen={false}
              textColor="var(--c-text-3)"
              linkColorInput="var(--c-text-3)"
              fontSize={14}
              deferMermaidRender={isStreaming}
            />
          </div>
        ) : null}
      </div>
    </div>
  );
});
