import { memo, useMemo } from 'react';
import { useRevealedAnswer } from '@/conversation/reveal/use-smooth-streaming-text';
import { Spinner } from '@/design/controls/loading';
import { readUtc } from '@/platform/time';
import { clockTime } from '@/platform/time/digits';
import { KbButton } from '../../../kit';
import { KbMarkdown } from '../../../markdown/KbMarkdown';
import { parseEditUserMessage } from '../../request/prompt';
import type { AssistantRow, CommitAction, CommitRow, EditRow, ToolRow, UserRow } from '../../rows/row';
import type { EditRuntime } from '../../runtime/create-edit-runtime';
import styles from './messages.module.css';
import { QuestionCard } from './QuestionCard';
import { RevisionDiffBlock } from './RevisionDiffBlock';

export interface MessageHandlers {
  readOnly: boolean;
  onAnswer: EditRuntime['answer'];
  onCommitAction: EditRuntime['commitAction'];
}
interface MessageRowProps extends MessageHandlers {
  row: Exclude<EditRow, ToolRow>;
  /** Shows the assistant's name and the time above its answer. */
  hasName: boolean;
  /** The user's answer to a question is being sent. */
  isAnswering: boolean;
}

/** "09:05"; '' for an invalid time. */
function formatEditMessageTime(value: string | number | null): string {
  const date = readUtc(value);
  return date ? clockTime(date) : '';
}

export function AssistantIdentity({ time }: { time: string | number | null }) {
  return (
    <p className={styles.identity}>
      <span>澜策</span> {formatEditMessageTime(time)}
    </p>
  );
}

/** Renders one row of the conversation. */
export const MessageRow = memo(function MessageRow({
  row,
  hasName,
  isAnswering,
  ...handlers
}: MessageRowProps) {
  switch (row.kind) {
    case 'user':
      return <Request row={row} />;
    case 'assistant':
      return (
        <div className={styles.answer}>
          {hasName ? <AssistantIdentity time={row.time} /> : null}
          <Answer row={row} />
        </div>
      );
    case 'thinking':
      return (
        <div className={styles.answer}>
          {hasName ? <AssistantIdentity time={null} /> : null}
          <p className={styles.thinking}>
            <Spinner size={14} /> 正在思考…
          </p>
        </div>
      );
    case 'notice':
      return <p className={styles.notice}>{row.text}</p>;
    case 'divider':
      return <p className={styles.notice}>对话已压缩</p>;
    case 'commit':
      return <Commit row={row} {...handlers} />;
    case 'question':
      return (
        <QuestionCard
          row={row}
          readOnly={handlers.readOnly}
          isSending={isAnswering}
          onAnswer={handlers.onAnswer}
        />
      );
  }
});

function Request({ row }: { row: UserRow }) {
  const { quotes, text } = useMemo(() => parseEditUserMessage(row.text), [row.text]);
  const time = formatEditMessageTime(row.time);
  return (
    <div className={styles.request}>
      <div>
        {quotes.map((quote, index) => (
          // Sent quotes are immutable, so indexes are stable keys.
          <blockquote key={index}>
            <small>引用 · {quote.section}</small>
            {quote.text}
          </blockquote>
        ))}
        {text ? <p>{text}</p> : null}
      </div>
      {time ? <small>我 · {time}</small> : null}
    </div>
  );
}

function Answer({ row }: { row: AssistantRow }) {
  const { displayContent } = useRevealedAnswer({
    targetContent: row.text,
    enabled: row.streaming,
    isStreaming: row.streaming,
    messageId: row.key,
  });
  return displayContent ? (
    // Read by `FrameDebugPanel`.
    <div data-shown-chars={row.streaming ? displayContent.length : undefined}>
      <KbMarkdown markdown={displayContent} density="chat" />
    </div>
  ) : null;
}

const ACTION_LABELS: Record<CommitAction, string> = {
  save: '继续保存',
  retry: '再试一次',
  adjust: '调整要求',
  fix: '继续修改',
  'new-chat': '开新对话',
};

function Commit({ row, readOnly, onCommitAction }: Omit<MessageHandlers, 'onAnswer'> & { row: CommitRow }) {
  const { action } = row;
  return (
    <section className={styles.card}>
      <p>{row.text}</p>
      {row.detail ? <p className={styles.outcome}>{row.detail}</p> : null}
      {row.advice ? <p className={styles.outcome}>{row.advice}</p> : null}
      {row.status === 'committed' ? (
        <RevisionDiffBlock revisionId={row.revisionId} changes={row.changes} pageCount={row.pageCount} />
      ) : null}
      {!readOnly && action ? (
        <KbButton small label={ACTION_LABELS[action]} onPress={() => void onCommitAction(action)} />
      ) : null}
    </section>
  );
}
