import type { ChatInterrupt, ComposerQuote, InterruptResumeValue } from '@/chat/types';
import type { Reply } from '../answer/reply';

/** What an answer is about. */
export interface Asked {
  /** The user's words. */
  text: string;
  user_id: string;
  /** ISO time of the answer's start. */
  time: string;
  quotes: ComposerQuote[];
  newId(kind: 'chat-card' | 'company' | 'approval'): number;
  /** Background checks that cost nothing. */
  freeChecks: number;
}

/** The question or approval that the user has just answered. */
export interface Answered extends Asked {
  interrupt: ChatInterrupt;
  answer: InterruptResumeValue;
}

/** How an answer ends: what it turned out to be about. */
export interface Ending {
  intent?: string[];
  kb_used?: boolean;
  /** Companies that the user can go on with. */
  batch?: { id: number; display_name: string }[];
}

/** Writes an answer into the reply; it knows nothing of the service, so that seeds use it as well. */
export type Script<About extends Asked = Asked> = (reply: Reply, asked: About) => Ending;
