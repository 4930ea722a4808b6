import { useRef, useSyncExternalStore } from 'react';
import type { ChatMessage } from '../../types';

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

/** What a component needs of the messages; it redraws only when that changes, not with every word that arrives. */
export function useFeed<Selected>(
  feed: MessageFeed,
  select: (messages: readonly ChatMessage[]) => Selected,
  isSame: (one: Selected, other: Selected) => boolean = Object.is,
): Selected {
  const last = useRef<{ value: Selected } | null>(null);
  return useSyncExternalStore(feed.subscribe, () => {
    const value = select(feed.read());
    if (!last.current || !isSame(last.current.value, value)) last.current = { value };
    return last.current.value;
  });
}
