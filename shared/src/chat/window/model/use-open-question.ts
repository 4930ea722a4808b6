import { findComposerInterrupt } from '@/conversation/interrupts';
import type { ChatMessage, ComposerInterrupt } from '@/conversation/types';
import { useFeed, type MessageFeed } from './message-feed';

/** Returns the same object while the same question is open. */
function findOpenQuestion(messages: readonly ChatMessage[], previous: ComposerInterrupt | null = null) {
  const question = findComposerInterrupt(messages);
  return question?.payload === previous?.payload && question?.messageId === previous?.messageId
    ? previous
    : question;
}
const noQuestion = () => null;

/**
 * Returns the question shown above the text box. A colleague's question stays in its answer, because the user
 * cannot answer it.
 */
export const useOpenQuestion = (feed: MessageFeed, canAnswer: boolean): ComposerInterrupt | null =>
  useFeed(feed, canAnswer ? findOpenQuestion : noQuestion);
