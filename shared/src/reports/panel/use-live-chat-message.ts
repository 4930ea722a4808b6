import { useCallback, useSyncExternalStore } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import type { ChatId, ChatMessage, MessageId } from '@/conversation/types';
import { useReading, type Reading } from '@/core/reading';

type Maybe<Value> = Value | null | undefined;

/** Returns a message as its chat currently has it, or `fallback` if the chat does not have it. */
export function useLiveChatMessage(
  chatId: Maybe<ChatId>,
  messageId: Maybe<MessageId>,
  fallback: Maybe<ChatMessage>,
): { message: ChatMessage | null } & Pick<Reading<unknown>, 'isLoading' | 'failure' | 'retry'> {
  const chat = ChatContext.useStoreApi();
  const hasTarget = Number(chatId) > 0 && Boolean(messageId);
  const live = useSyncExternalStore(
    useCallback(
      (listener) =>
        hasTarget ? chat.getState().subscribeToMessage(chatId!, messageId!, listener) : () => undefined,
      [chat, hasTarget, chatId, messageId],
    ),
    () => (hasTarget ? chat.getState().getMessage(chatId!, messageId!) : undefined),
  );
  // After a restart the chat of a reopened report is not loaded yet.
  const isMissing = hasTarget && !live && !fallback;
  const { isLoading, failure, retry } = useReading(
    isMissing ? ['messages of a chat', chatId] : null,
    async () => ({ data: await chat.getState().getMessages(chatId!), status: 200 }),
    { discardOnClose: true },
  );
  return { message: live ?? fallback ?? null, isLoading, failure, retry };
}
