import { useCallback, useMemo, useSyncExternalStore } from 'react';
import type { ChatId, ChatMessage } from './types';
import { ChatContext } from './chat-context';
import type { SSEStreamState } from './stream-state';

/**
 * A chat's whole list: redraws with every flush of a running answer.
 * Only the record of a message that changed is another one, so memoised rows stay as they are.
 */
export function useChatMessages(chatId: ChatId): ChatMessage[] {
  const { subscribe, getMessagesFromMemory } = ChatContext.useStoreApi().getState();
  return useSyncExternalStore(
    useCallback((listener) => subscribe(chatId, listener), [subscribe, chatId]),
    () => getMessagesFromMemory(chatId),
  );
}

/** A part of where a chat's answer stands, for example `(state) => state.isGenerating`. */
export function useStreamState<Selected>(
  chatId: ChatId,
  select: (state: SSEStreamState) => Selected,
): Selected {
  const { subscribeSSEState, getSSEStreamState } = ChatContext.useStoreApi().getState();
  const subscribe = useMemo(
    () => (listener: () => void) => subscribeSSEState(chatId, listener),
    [subscribeSSEState, chatId],
  );
  return useSyncExternalStore(subscribe, () => select(getSSEStreamState(chatId)));
}
