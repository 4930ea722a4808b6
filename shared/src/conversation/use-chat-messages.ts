import { useCallback, useSyncExternalStore } from 'react';
import type { ChatId, ChatMessage } from './types';
import { ChatContext } from './chat-context';
import type { SSEStreamState } from './stream-state';

/**
 * Returns a chat's messages and re-renders with every update of a running answer. Unchanged messages keep
 * their identity, so memoised rows do not re-render.
 */
export function useChatMessages(chatId: ChatId): ChatMessage[] {
  const { subscribe, getMessagesFromMemory } = ChatContext.useStoreApi().getState();
  return useSyncExternalStore(
    useCallback((listener) => subscribe(chatId, listener), [subscribe, chatId]),
    () => getMessagesFromMemory(chatId),
  );
}

/** Returns a part of the stream state, for example `(state) => state.isGenerating`. */
export function useStreamState<Selected>(
  chatId: ChatId,
  select: (state: SSEStreamState) => Selected,
): Selected {
  const { subscribeSSEState, getSSEStreamState } = ChatContext.useStoreApi().getState();
  return useSyncExternalStore(
    useCallback((listener) => subscribeSSEState(chatId, listener), [subscribeSSEState, chatId]),
    () => select(getSSEStreamState(chatId)),
  );
}
