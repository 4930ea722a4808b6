import { useMemo } from 'react';
import { useOptionalAuthStore } from '@/core/auth';
import type { MessageId } from '@/conversation/types';
import type { KbQuality } from './feedback-copy';

export interface BegunFeedback {
  choice: KbQuality | null;
  comment: string;
}

/** By user and answer: colleagues see the same chats. */
const begun = new Map<string, BegunFeedback>();

/** What was begun about an answer. Its card goes with the row and with a newer answer, and comes back as it was left. */
export function useBegunFeedback(messageId: MessageId) {
  const userId = useOptionalAuthStore()?.getState().authData?.userId;
  const key = `${userId} ${messageId}`;
  return useMemo(
    () => ({
      read: () => begun.get(key),
      keep: (feedback: BegunFeedback) => void begun.set(key, feedback),
      drop: () => void begun.delete(key),
    }),
    [key],
  );
}
