import { findComposerInterrupt } from '@/conversation/interrupts';
import type { ChatMessage, ComposerInterrupt } from '@/conversation/types';
import { useFeed, type MessageFeed } from './message-feed';

/** The same record as long as the same question is open. */
function openQuestionOf(messages: readonly ChatMessage[], former: ComposerInterrupt | null = null) {
  const question = findComposerInterrupt(messages);
  return question?.payload === former?.payload && question?.messageId === former?.messageId
    ? former
    : question;
}
const noQuestion = () => null;

/** The question that stands above the text box. A colleague's stands in its answer, to be read: nobody can answer it here. */
export const useOpenQuestion = (feed: MessageFeed, mayAnswer: boolean): ComposerInterrupt | null =>
  useFeed(feed, mayAnswer ? openQuestionOf : noQuestion);
