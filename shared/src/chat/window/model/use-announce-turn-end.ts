import { useEffect, useRef } from 'react';
import { announce } from '@/platform/announce';
import type { ComposerInterrupt } from '@/conversation/types';
import type { MessageFeed } from './message-feed';

/** Announces the end of a turn to screen readers; announcing each streamed word would be incomprehensible. */
export function useAnnounceTurnEnd(
  chatId: number,
  feed: MessageFeed,
  isGenerating: boolean,
  question: ComposerInterrupt | null,
): void {
  const previous = useRef({ chatId, isGenerating });
  const lastAnnounced = useRef('');
  useEffect(() => {
    // Logging out ends the turn too, but must not announce it to the next user.
    const onLogout = () => {
      previous.current.isGenerating = false;
    };
    window.addEventListener('UzoLogout', onLogout);
    return () => window.removeEventListener('UzoLogout', onLogout);
  }, []);
  useEffect(() => {
    const hasEnded = previous.current.chatId === chatId && previous.current.isGenerating && !isGenerating;
    previous.current = { chatId, isGenerating };
    if (!hasEnded) return;
    const answer = feed.read().at(-1);
    void import('./turn-announcement').then(({ getTurnAnnouncement }) => {
      const announcement = getTurnAnnouncement(answer, question);
      // After a stop, the stream state may briefly change back; this avoids a second announcement.
      const key = `${answer?.id} ${announcement}`;
      if (announcement && key !== lastAnnounced.current) announce(announcement);
      lastAnnounced.current = key;
    });
  }, [chatId, feed, isGenerating, question]);
}
