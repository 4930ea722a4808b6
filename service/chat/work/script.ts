import type { ChatInterrupt, ComposerQuote, InterruptResumeValue } from '@/conversation/types';
import type { AgentSearch } from '../../agents/search-of-agent';
import type { MailDraft } from '../../outreach/texts/mail-parts';
import type { ProspectCompany } from '../../prospects/records';
import type { Trade } from '../../trade/trade';
import type { AnswerResult, Reply } from '../answer/reply';

/** The user's question and everything that a script may use to answer it. */
export interface ScriptInput {
  /** What the user says: his answer to the assistant's question, then his request. */
  said: readonly string[];
  /** The same in one text. */
  text: string;
  user_id: string;
  /** ISO time of the answer's start. */
  time: string;
  trade: Trade;
  /** The companies that the user means: attached or named ones, else those of the chat's last result. */
  companies: ProspectCompany[];
  /** Companies that the user attached to his text. */
  quotes: ComposerQuote[];
  /** The latest list of companies in this chat. */
  list?: { id: number; title: string; companies: ProspectCompany[] } | undefined;
  /** The mails that the chat has shown last. */
  mails?: MailDraft[] | undefined;
  /** The latest mail from a buyer, or from the one whom the text names. */
  received?: { company: string; person: string; email: string; subject: string; text: string } | undefined;
  /** The assistant has already said in this chat what it can do. */
  isIntroduced?: boolean;
  /** In the chat of an outreach assistant. */
  isOutreach?: boolean;
  /** What the user has entered in a form, by the ids of its questions. */
  entered?: Readonly<Record<string, string>>;
  /** The settings of the chat's agent. */
  agentSearch?: AgentSearch | undefined;
  /** Points that may be spent; unlimited when absent. */
  points?: number;
  /** Remaining free background checks. */
  freeChecks: number;
  /** Approvals and rejections that the user has asked to remember for today. */
  rememberedChoices: { checks?: RememberedChoice; contacts?: RememberedChoice };
  findCompany: (name: string) => ProspectCompany | undefined;
  newId: (kind: 'chat-card' | 'company' | 'approval' | 'report') => number;
}
type RememberedChoice = 'approve' | 'reject' | undefined;

/** Input of a script that continues after the user answered a question or approval. */
export interface AnsweredInput extends ScriptInput {
  /** The question or approval on which the answer waited. */
  interrupt: ChatInterrupt;
  answer: InterruptResumeValue;
  /** The selected or entered texts; empty when the user rejected. */
  texts: string[];
}

/** Writes an answer into the reply. Scripts do not access the service, so that seeds can use them too. */
export type AnswerScript<Input extends ScriptInput = ScriptInput> = (
  reply: Reply,
  input: Input,
) => AnswerResult;

/** What an offer is about, and what its button starts: "查海关数据：Muster GmbH", "查海关数据". */
export interface Offer {
  subject: string;
  action: string;
  /** The most that it can cost, if that can differ between two runs. */
  credit?: number;
}

/** Something that the assistant can do. */
export interface Work {
  /** Its button. */
  label: string;
  /** What a user may say. It becomes a button below the first text that asks for nothing of the list, so only the usual work has one. */
  example?: string;
  /** A text with these words asks for this work. */
  words: RegExp;
  /** What the chat must have shown or the user must have named before. */
  needs?: 'company' | 'mail';
  /** It speaks of the user's goods, for which he is asked once. */
  usesTrade?: boolean;
  /** What its offer says if that is more than the label and the company. */
  describe?: (input: ScriptInput) => Offer;
  script: AnswerScript;
}
