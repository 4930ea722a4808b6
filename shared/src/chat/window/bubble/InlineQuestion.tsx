import { memo, useCallback } from 'react';
import { MessageSelections } from '../../interrupt-card/MessageSelections';
import { hasInterruptResumeValue, isComposerInterruptHostMessage } from '@/conversation/interrupts';
import type { ChatInterrupt, ChatMessage, MessageId } from '@/conversation/types';
import { useChatView } from '../chat-view';

interface Props {
  messageId: MessageId;
  chatId: number;
  index: number;
  payload: ChatInterrupt;
}

/** A question inside an answer. Hidden while the composer shows the open questions of the same answer. */
export const InlineQuestion = memo(function InlineQuestion({ messageId, chatId, index, payload }: Props) {
  const { composerInterrupt, exportMode, onSetMessages } = useChatView();
  const setMessages = useCallback(
    (change: (messages: ChatMessage[]) => ChatMessage[]) => onSetMessages?.(change),
    [onSetMessages],
  );
  const isAnswered = hasInterruptResumeValue(payload);
  if (!isAnswered && !exportMode && isComposerInterruptHostMessage(composerInterrupt, messageId)) return null;
  return (
    <MessageSelections
      index={index}
      message_id={Number(messageId)}
      chat_id={chatId}
      variant={isAnswered || exportMode ? 'default' : 'disabled'}
      payload={payload}
      setMessages={setMessages}
    />
  );
});
