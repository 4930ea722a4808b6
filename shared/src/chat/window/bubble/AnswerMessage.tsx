import { useMemo } from 'react';
import { useChatView, type MessageRowProps } from '../chat-view';
import { MessageToolbar } from './actions/MessageToolbar';
import { readPoints } from './actions/points';
import { MessagePointsBadge } from './actions/MessagePointsBadge';
import { MessageWithInterrupts } from './answer/MessageWithInterrupts';
import { AnswerNotice } from './AnswerNotice';
import { MessageFiles } from './files/MessageFiles';
import { ReferenceSources } from './files/ReferenceSources';
import { readMessageFiles, isReferencedMessageFile } from './files/references';
import styles from './MessageBubble.module.css';
import { MessageExtras } from './MessageExtras';
import { MessageTimestamp } from './MessageTimestamp';
import { CopyOnLongPress } from './phone-text/CopyOnLongPress';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';
import { showsThinking, ThinkingSection } from './thinking/ThinkingSection';

/** One answer: the working steps, the files it used, its text with results, and how it ended. */
export function AnswerMessage(row: MessageRowProps) {
  const { message, isLast, isGenerating: isStreaming, isLatestAssistant } = row;
  const { exportMode, findPartner } = useChatView();

  const { id, type, files: messageFiles } = message;
  const uploads = readMessageFiles(messageFiles).filter((file) => !isReferencedMessageFile(file));
  // If the answer has no files of its own, shows the library files that its question referenced.
  const sources = useMemo(() => {
    const ownFiles = readMessageFiles(messageFiles);
    const question = ownFiles.length ? null : findPartner(id, type);
    return (question ? readMessageFiles(question.files) : ownFiles).filter(isReferencedMessageFile);
  }, [id, type, messageFiles, findPartner]);

  const isWritten = Boolean(textOrEmpty(message.message) || listOrEmpty(message.actions).length);
  const hasBody = isWritten || listOrEmpty(message.interrupts).length > 0;
  const cost = exportMode || isStreaming ? null : readPoints(message);
  const time = <MessageTimestamp at={message.created_at} />;
  return (
    <article className={styles.answer} aria-label="澜策的回答" tabIndex={-1} data-message-id={message.id}>
      {showsThinking(message) ? (
        <CopyOnLongPress message={message}>
          <ThinkingSection message={message} isStreaming={isStreaming} leading={time} />
        </CopyOnLongPress>
      ) : (
        <div className={styles.head}>{time}</div>
      )}
      {uploads.length ? <MessageFiles files={uploads} /> : null}
      {sources.length ? <ReferenceSources files={sources} /> : null}
      {hasBody ? <MessageWithInterrupts message={message} isStreaming={isStreaming} /> : null}
      {type === 'CANCELLED' ? null : <AnswerNotice message={message} />}
      <div className={styles.actions} data-newest={isLast || undefined}>
        {exportMode ? null : <MessageToolbar message={message} isStreaming={isStreaming} />}
        {type === 'SYSTEM' && (isWritten || cost) ? (
          <span className={styles.facts}>
            {cost ? <MessagePointsBadge cost={cost} /> : null}
            {isWritten ? <small className={styles.byAi}>（以上内容由AI生成）</small> : null}
          </span>
        ) : null}
      </div>
      {/* The notice of a stopped answer stands below the buttons, the others above. */}
      {type === 'CANCELLED' ? <AnswerNotice message={message} /> : null}
      {exportMode ? null : <MessageExtras message={message} isLatestAssistant={isLatestAssistant} />}
    </article>
  );
}
