import { ChatBatchActions } from '../../cards/follow-ups/ChatBatchActions';
import type { ChatMessage } from '@/conversation/types';
import { useChatView } from '../chat-view';
import { ChatFeedbackCard } from '../feedback/ChatFeedbackCard';

/** Shown below a message: content of the embedding screen, next steps, and a question about the answer's quality. */
export function MessageExtras({
  message,
  isLatestAssistant,
}: {
  message: ChatMessage;
  isLatestAssistant: boolean;
}) {
  const { renderMessageExtra, showBatchActions, mode, ownChat } = useChatView();
  return (
    <>
      {renderMessageExtra?.(message, { isLatestAssistant })}
      {showBatchActions && ownChat ? (
        <ChatBatchActions message={message} enabled={isLatestAssistant} />
      ) : null}
      {mode === 'normal' && ownChat ? (
        <ChatFeedbackCard message={message} enabled={isLatestAssistant} />
      ) : null}
    </>
  );
}
