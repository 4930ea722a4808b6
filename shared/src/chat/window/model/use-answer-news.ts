import { useEffect, useRef } from 'react';
import { announce } from '@/platform/announce';
import type { ComposerInterrupt } from '@/conversation/types';
import type { MessageFeed } from './message-feed';

/** Tells screen readers how a turn has ended; read out word by word, an arriving answer could not be followed. */
export function useAnswerNews(
  chatId: number,
  feed: MessageFeed,
  isGenerating: boolean,
  question: ComposerInterrupt | null,
): void {
  const before = useRef({ chatId, isGenerating });
  const said = useRef('');
  useEffect(() => {
    // Signing out ends the turn too, but whoever sits here next is not to hear of it.
    const leave = () => {
      before.current.isGenerating = false;
    };
    window.addEventListener('UzoLogout', leave);
    return () => window.removeEventListener('UzoLogout', leave);
  }, []);
  useEffect(() => {
    const hasEnded = before.current.chatId === chatId && before.current.isGenerating && !isGenerating;
    before.current = { chatId, isGenerating };
    if (!hasEnded) return;
    const answer = feed.read().at(-1);
    void import('./answer-news').then(({ newsOf }) => {
      const news = newsOf(answer, question);
      // A turn may seem to go on for a moment after it was stopped.
      const key = `${answer?.id} ${news}`;
      if (news && key !== said.current) announce(news);
      said.current = key;
    });
  }, [chatId, feed, isGenerating, question]);
}
