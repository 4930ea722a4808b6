import { useRef, useSyncExternalStore } from 'react';
import type { ChatMessage } from '@/conversation/types';

/** Messages of one source, oldest first. The list's identity changes exactly when something in it has changed. */
export interface MessageFeed {
  read(): readonly ChatMessage[];
  subscribe(listener: () => void): () => void;
}

/** Messages that nobody changes. */
export const fixedFeed = (messages: readonly ChatMessage[]): MessageFeed => ({
  read: () => messages,
  subscribe: () => () => {},
});
export const EMPTY_FEED = fixedFeed([]);

/**
 * What a component needs of the messages; it redraws only when that changes, not with every word that arrives.
 * `select` gets its former result, so that it can give it again, and is asked once for each new list.
 */
export function useFeed<Selected>(
  feed: MessageFeed,
  select: (messages: readonly ChatMessage[], former: Selected | undefined) => Selected,
): Selected {
  const last = useRef<{ messages: readonly ChatMessage[]; select: unknown; value: Selected } | null>(null);
  return useSyncExternalStore(feed.subscribe, () => {
    const messages = feed.read();
    if (last.current?.messages !== messages || last.current.select !== select)
      last.current = { messages, select, value: select(messages, last.current?.value) };
    return last.current.value;
  });
}
