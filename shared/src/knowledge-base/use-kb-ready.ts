import { useEffect, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { getKnowledgeBaseOverview, isKbOverviewReady } from './overview';

const CACHE_TTL_MS = 5 * 60 * 1000;
/** The last question, one for the whole client: also whoever asks while it is on its way gets its answer. */
let asked: { userId: string; ready: Promise<boolean>; goodUntil: number } | null = null;

function loadKbReady(userId: string): Promise<boolean> {
  if (asked?.userId === userId && Date.now() < asked.goodUntil) return asked.ready;
  const question = {
    userId,
    ready: getKnowledgeBaseOverview().then(({ data, error }) => {
      // What could not be read is asked again the next time.
      question.goodUntil = error === undefined ? Date.now() + CACHE_TTL_MS : 0;
      return error === undefined && isKbOverviewReady(data);
    }),
    goodUntil: Infinity,
  };
  asked = question;
  return question.ready;
}

/** Whether the user's knowledge base can be asked about; no until that is known. */
export function useKbReady(): boolean {
  const userId = useAuthContext((auth) => auth.authData?.userId ?? '');
  const [readyFor, setReadyFor] = useState<string | null>(null);
  useEffect(() => {
    if (!userId) return;
    let isCurrent = true;
    void loadKbReady(userId).then((ready) => {
      if (isCurrent) setReadyFor(ready ? userId : null);
    });
    return () => {
      isCurrent = false;
    };
  }, [userId]);
  return readyFor === userId;
}
