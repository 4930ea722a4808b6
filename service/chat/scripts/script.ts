import type { ChatInterrupt, ComposerQuote, InterruptResumeValue } from '@/conversation/types';
import type { ProspectCompany } from '../../prospects/records';
import type { Trade } from '../../trade/example';
import type { Ending, Reply } from '../answer/reply';

/** What an answer is about. */
export interface Asked {
  /** The user's words. */
  text: string;
  user_id: string;
  /** ISO time of the answer's start. */
  time: string;
  /** What the user sells, to whom. */
  trade: Trade;
  quotes: ComposerQuote[];
  /** The company that the chat has spoken of last. */
  about?: string;
  newId(kind: 'chat-card' | 'company' | 'approval'): number;
  /** What may be spent; as much as the answer likes when absent. */
  points?: number;
  /** Background checks that cost nothing. */
  freeChecks: number;
  /** Whether the user's company has a profile to draw on. */
  hasProfile: boolean;
  /** Looks a company up among those that the user has. */
  find(name: string): ProspectCompany | undefined;
  /** The list that the chat has shown last. */
  card?: { id: number; title: string };
  /** Its companies. */
  listed: ProspectCompany[];
  /** How many companies there are to find; as the answer likes when absent. */
  count?: number;
  /** Choices that the user wants remembered in this chat. */
  remembered: { checks?: Choice; contacts?: Choice };
}
export type Choice = 'approve' | 'reject';

/** The question or approval that the user has just answered. */
export interface Answered extends Asked {
  interrupt: ChatInterrupt;
  answer: InterruptResumeValue;
  /** What was chosen or written, in words. */
  words: string[];
}

/** Writes an answer into the reply; it knows nothing of the service, so that seeds use it as well. */
export type Script<About extends Asked = Asked> = (reply: Reply, asked: About) => Ending;
