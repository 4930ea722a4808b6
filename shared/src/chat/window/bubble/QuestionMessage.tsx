import type { ClipboardEvent } from 'react';
import { CircleAlert } from 'lucide-react';
import { Spinner } from '@/design/controls/loading';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { ChatContext } from '@/conversation/chat-context';
import { isBusyState } from '@/conversation/stream-state';
import type { ChatMessage } from '@/conversation/types';
import { useStreamState } from '@/conversation/use-chat-messages';
import { isNewChat } from '@/navigation/new-chat';
import { useChatView, type MessageRowProps } from '../chat-view';
import { MessageToolbar } from './actions/MessageToolbar';
import { MessageFiles } from './files/MessageFiles';
import { ReferencedMessageCard } from './files/ReferencedMessageCard';
import { readMessageFiles, isReferencedMessageFile } from './files/references';
import styles from './MessageBubble.module.css';
import { MessageExtras } from './MessageExtras';
import { MessageTimestamp } from './MessageTimestamp';
import { QuotedCompanies } from './QuotedCompanies';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';

/** Copies selected text without its formatting: other programs would paste it white on green. */
function copyWords(event: ClipboardEvent<HTMLElement>): void {
  const selection = getSelection();
  if (
    !selection?.rangeCount ||
    !event.currentTarget.contains(selection.getRangeAt(0).commonAncestorContainer)
  )
    return;
  event.preventDefault();
  event.clipboardData.setData('text/plain', String(selection));
}

/** One question of the user: files first, then the text with the companies it refers to. */
export function QuestionMessage({ message, isLatestAssistant }: MessageRowProps) {
  const { exportMode, ownChat, ownerInitial, mode } = useChatView();
  const files = readMessageFiles(message.files);
  const references = files.filter(isReferencedMessageFile);
  const uploads = files.filter((file) => !isReferencedMessageFile(file));
  const quotes = listOrEmpty(message.quotes);
  const text = textOrEmpty(message.message);
  // Other users' files are not in the reader's library; a file of the same name there would be a different
  // one.
  const opensReferences = !exportMode && ownChat && mode === 'normal';
  return (
    <article className={styles.question} aria-label="提问" tabIndex={-1} data-message-id={message.id}>
      <div className={styles.head}>
        {exportMode ? null : <MessageToolbar message={message} isStreaming={false} />}
        <MessageTimestamp at={message.created_at} />
        {ownChat || !ownerInitial ? null : <span className={styles.owner}>{ownerInitial}</span>}
      </div>
      {uploads.length ? <MessageFiles files={uploads} /> : null}
      {references.length ? (
        <section className={styles.references} aria-label="消息引用文件">
          {references.map((file, index) => (
            // The files of a message keep their order.
            <ReferencedMessageCard key={index} file={file} isPressable={opensReferences} />
          ))}
        </section>
      ) : null}
      {text || quotes.length ? (
        <div className={styles.spoken}>
          {message.waiting ? <Spinner size={16} /> : null}
          <div data-select-all className={styles.words} onCopy={copyWords}>
            {quotes.length ? <QuotedCompanies quotes={quotes} message={message} /> : null}
            {text ? <span>{withBreaks(text)}</span> : null}
          </div>
        </div>
      ) : null}
      {exportMode ? null : (
        <>
          {message.failed ? <FailedSend message={message} /> : null}
          {message.waiting ? <UncertainSend /> : null}
          <MessageExtras message={message} isLatestAssistant={isLatestAssistant} />
        </>
      )}
    </article>
  );
}

/** Says that a message may have been lost: another page was sending it. */
function UncertainSend() {
  const { chatId } = useChatView();
  const isBeingSent = useStreamState(chatId, isBusyState);
  // The chat of a first message is created before the message is sent.
  return isBeingSent || isNewChat(chatId) ? null : (
    <div className={styles.uncertain} role="status">
      正在确认是否送达…
    </div>
  );
}

function FailedSend({ message }: { message: ChatMessage }) {
  const { chatId } = useChatView();
  const { resendMessage } = ChatContext.useStoreApi().getState();
  return (
    <div className={styles.failed} role="status">
      <CircleAlert size={14} aria-hidden />
      {message.refusal ? `未发送成功：${message.refusal}` : '未发送成功'}
      <button
        type="button"
        className={styles.link}
        onClick={() => void resendMessage(message.chat_id ?? chatId, message.id)}
      >
        重试
      </button>
    </div>
  );
}
