import { useCallback, useSyncExternalStore } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatId, ChatMessage, MessageId } from '@/conversation/types';
import { useReading } from '@/core/reading';

type Given<Value> = Value | null | undefined;

/** A message as its chat has it at the moment; the given one where the chat does not hold it. */
export function useLiveChatMessage(
  chatId: Given<ChatId>,
  messageId: Given<MessageId>,
  fallback: Given<ChatMessage>,
): { message: ChatMessage | null; isLoading: boolean } {
  const chat = ChatContext.useStoreApi();
  const isWanted = Number(chatId) > 0 && Boolean(messageId);
  const live = useSyncExternalStore(
    useCallback(
      (listener) =>
        isWanted ? chat.getState().subscribeToMessage(chatId!, messageId!, listener) : () => undefined,
      [chat, isWanted, chatId, messageId],
    ),
    () => (isWanted ? chat.getState().getMessage(chatId!, messageId!) : undefined),
  );
  // Whoever opens the report after a restart has not opened its chat yet.
  const isMissing = isWanted && !live && !fallback;
  const { isLoading } = useReading(
    isMissing ? ['messages of a chat', chatId] : null,
    async () => ({ data: await chat.getState().getMessages(chatId!), status: 200 }),
    { discardOnClose: true },
  );
  return { message: live ?? fallback ?? null, isLoading };
}
