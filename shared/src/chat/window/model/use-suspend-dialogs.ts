import { useEffect, useState } from 'react';
import { suspendAutoOpen } from '@/platform/auto-open';

/** Covers the gap between creating a chat and its first answer. */
const LINGER_MS = 1000;

/** Suspends automatic dialogs in a chat in which the user has asked something, until they leave it. */
export function useSuspendDialogs(chatId: number, isAnswering: boolean, hasMessages: boolean): void {
  const [askedChatId, setAskedChatId] = useState<number | null>(null);
  if (isAnswering && askedChatId !== chatId) setAskedChatId(chatId);
  const isGuarded = hasMessages && askedChatId === chatId;
  useEffect(() => {
    if (!isGuarded) return;
    const release = suspendAutoOpen();
    return () => void setTimeout(release, LINGER_MS);
  }, [isGuarded]);
}
