import type { ChatMessageFile, ComposerQuote, InterruptResumeValue } from '@/conversation/types';
import type { StoredMessage } from '../records';
import type { Script } from '../scripts/script';

/** A question with its answer, as a past conversation has them. */
export interface Exchange {
  ask: string;
  /** The answer's text; without it the question chooses a script. */
  say?: string;
  files?: ChatMessageFile[];
  /** Answers the question that the assistant asks back; without it that stays open. */
  answer?: Pick<InterruptResumeValue, 'type' | 'value'>;
  /** How many companies there are to find. */
  count?: number;
  /** What became of the answer later: stopped, rated. */
  later?: Partial<StoredMessage>;
  /** A script that the question's words do not choose. */
  script?: Script;
  /** Quotes the first company that the conversation has found. */
  quotesFound?: boolean;
  /** Quotes companies of other conversations. */
  quotes?: ComposerQuote[];
}
