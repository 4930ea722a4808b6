import { useRef, useSyncExternalStore } from 'react';
import type { ChatMessage } from '@/conversation/types';

/** Messages of one source, oldest first. The list's identity changes exactly when its content does. */
export interface MessageFeed {
  read(): readonly ChatMessage[];
  subscribe(listener: () => void): () => void;
}

/** A feed that never changes. */
export const fixedFeed = (messages: readonly ChatMessage[]): MessageFeed => ({
  read: () => messages,
  subscribe: () => () => {},
});
export const EMPTY_FEED = fixedFeed([]);

/**
 * Selects a value from the messages and renders only when it changes. `select` runs once for each new list
 * and receives its previous result, so that it can return the same object.
 */
export function useFeed<Selected>(
  feed: MessageFeed,
  select: (messages: readonly ChatMessage[], previous: Selected | undefined) => Selected,
): Selected {
  const last = useRef<{ messages: readonly ChatMessage[]; select: unknown; value: Selected } | null>(null);
  return useSyncExternalStore(feed.subscribe, () => {
    const messages = feed.read();
    if (last.current?.messages !== messages || last.current.select !== select)
      last.current = { messages, select, value: select(messages, last.current?.value) };
    return last.current.value;
  });
}
