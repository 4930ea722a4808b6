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
 * Returns the question shown above the text box. One that the user cannot answer stays in its message: in a colleague's chat, a
 * favourite or a shared chat.
 */
export const useOpenQuestion = (feed: MessageFeed, canAnswer: boolean): ComposerInterrupt | null =>
  useFeed(feed, canAnswer ? findOpenQuestion : noQuestion);
