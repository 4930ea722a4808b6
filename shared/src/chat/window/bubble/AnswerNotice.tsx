import { RotateCcw } from 'lucide-react';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatMessage } from '@/conversation/types';
import { useOptionalComposerStores } from '../../composer/use-composer-store';
import { useChatView } from '../chat-view';
import { reEditQuestion } from './actions/re-edit-question';
import styles from './MessageBubble.module.css';

/** Notice for a turn that ended without a complete answer. Unless the content was not allowed, a button edits its question. */
export function AnswerNotice({ message }: { message: ChatMessage }) {
  const { exportMode, onSetMessages } = useChatView();
  // Not if the messages are read-only: the question of a favourite may not be loaded.
  const canAskAgain = !exportMode && onSetMessages !== undefined;
  if (message.type === 'VIOLATION') {
    return <div className={styles.notice}>内容违规，请检查您输入的图像或文本</div>;
  }
  if (message.type === 'ERROR') {
    return (
      <div className={styles.notice}>
        内容生成失败，请重试
        {canAskAgain ? <AskAgain message={message} /> : null}
      </div>
    );
  }
  if (message.type !== 'CANCELLED') return null;
  return (
    <div className={styles.stopped}>
      你停止生成了本次回答 {canAskAgain ? <AskAgain message={message} /> : null}
    </div>
  );
}

function AskAgain({ message }: { message: ChatMessage }) {
  const view = useChatView();
  const chat = ChatContext.useStoreApi();
  const stores = useOptionalComposerStores();
  const run = () => reEditQuestion({ message, view, chat: chat.getState() }, stores);
  return message.type === 'ERROR' ? (
    <button type="button" className={styles.retry} aria-label="重试" title="重试" onClick={run}>
      <RotateCcw size={20} aria-hidden />
    </button>
  ) : (
    <button type="button" className={styles.link} onClick={run}>
      重新编辑问题
    </button>
  );
}
