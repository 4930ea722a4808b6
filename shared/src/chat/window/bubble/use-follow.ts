import { useEffect, useRef } from 'react';
import type { ChatMessage } from '../../types';
import { useChatView } from '../chat-view';

const PAUSE_MS = 300;

/** Keeps the end of a growing answer in view while the reader is there; never more often than it can be read. */
export function useFollow({ message, status }: ChatMessage, isFollowing: boolean): void {
  const { scrollToNewest } = useChatView();
  const last = useRef(0);
  useEffect(() => {
    if (!isFollowing || Date.now() - last.current < PAUSE_MS) return;
    last.current = Date.now();
    scrollToNewest();
  }, [message, status, isFollowing, scrollToNewest]);
}
