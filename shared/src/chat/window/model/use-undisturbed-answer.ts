import { useEffect, useState } from 'react';
import { suspendAutoOpen } from '@/design/overlay';

/** Between the making of a chat and its first answer. */
const LINGER_MS = 1000;

/** Whoever has asked something is left alone with it until he goes elsewhere: no dialog opens over it by itself. */
export function useUndisturbedAnswer(chatId: number, isAnswering: boolean, hasMessages: boolean): void {
  const [askedIn, setAskedIn] = useState<number | null>(null);
  if (isAnswering && askedIn !== chatId) setAskedIn(chatId);
  const isGuarded = hasMessages && askedIn === chatId;
  useEffect(() => {
    if (!isGuarded) return;
    const release = suspendAutoOpen();
    return () => void setTimeout(release, LINGER_MS);
  }, [isGuarded]);
}
