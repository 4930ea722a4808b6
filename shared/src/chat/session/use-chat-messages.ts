import { useCallback, useMemo, useRef, useSyncExternalStore } from 'react';
import type { ChatId, ChatMessage, MessageId } from '../types';
import { chatContext } from './chat-context';
import type { SSEStreamState } from './stream-state';

const NO_IDS: MessageId[] = [];

/** A chat's whole list: redraws with every flush of a running answer. Rows take `useChatMessage`. */
export function useChatMessages(chatId: ChatId): ChatMessage[] {
  const { subscribe, getMessagesFromMemory } = chatContext.useStoreApi().getState();
  return useSyncExternalStore(
    useCallback((listener) => subscribe(chatId, listener), [subscribe, chatId]),
    () => getMessagesFromMemory(chatId),
  );
}

/** The ids alone, oldest first: redraws when messages come or go, not while one grows. */
export function useChatMessageIds(chatId: ChatId): MessageId[] {
  const { subscribe, getMessagesFromMemory } = chatContext.useStoreApi().getState();
  const last = useRef<{ messages: ChatMessage[]; ids: MessageId[] }>({ messages: [], ids: NO_IDS });
  return useSyncExternalStore(
    useCallback((listener) => subscribe(chatId, listener), [subscribe, chatId]),
    () => {
      const messages = getMessagesFromMemory(chatId);
      const { messages: before, ids } = last.current;
      if (messages === before) return ids;
      const isSame = messages.length === ids.length && messages.every(({ id }, at) => id === ids[at]);
      last.current = { messages, ids: isSame ? ids : messages.map(({ id }) => id) };
      return last.current.ids;
    },
  );
}

/** One message: redraws only when it changes itself. */
export function useChatMessage(chatId: ChatId, messageId: MessageId): ChatMessage | undefined {
  const { subscribeToMessage, getMessage } = chatContext.useStoreApi().getState();
  return useSyncExternalStore(
    useCallback(
      (listener) => subscribeToMessage(chatId, messageId, listener),
      [subscribeToMessage, chatId, messageId],
    ),
    () => getMessage(chatId, messageId),
  );
}

/** A part of where a chat's answer stands, for example `(state) => state.isGenerating`. */
export function useStreamState<Selected>(
  chatId: ChatId,
  select: (state: SSEStreamState) => Selected,
): Selected {
  const { subscribeSSEState, getSSEStreamState } = chatContext.useStoreApi().getState();
  const subscribe = useMemo(
    () => (listener: () => void) => subscribeSSEState(chatId, listener),
    [subscribeSSEState, chatId],
  );
  return useSyncExternalStore(subscribe, () => select(getSSEStreamState(chatId)));
}
