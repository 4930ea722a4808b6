import type { ChatMessageFile, ComposerQuote, InterruptResumeValue } from '@/conversation/types';
import type { StoredMessage } from '../records';
import type { AnswerScript } from '../scripts/script';

/** A question and its answer in a past conversation. */
export interface Exchange {
  ask: string;
  /** The answer's text. If omitted, the question selects a script. */
  say?: string;
  files?: ChatMessageFile[];
  /** The user's answer when the assistant asks a question. If omitted, the question stays open. */
  answer?: Pick<InterruptResumeValue, 'type' | 'value'>;
  /** Number of companies to find. */
  count?: number;
  /** Later changes of the answer: stopped, rated. */
  updates?: Partial<StoredMessage>;
  /** A script to use instead of the one that the question would select. */
  script?: AnswerScript;
  /** Quotes the first company found in this conversation. */
  quotesFound?: boolean;
  /** Quotes companies from other conversations. */
  quotes?: ComposerQuote[];
}
