import { ChatBatchActions } from '../../cards/follow-ups/ChatBatchActions';
import type { ChatMessage } from '@/conversation/types';
import { useChatView } from '../chat-view';
import { ChatFeedbackCard } from '../feedback/ChatFeedbackCard';

/** What stands under a message: the embedder's own, ways to go on, a question about the answer. */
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
