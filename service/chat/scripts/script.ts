import type { ChatInterrupt, ComposerQuote, InterruptResumeValue } from '@/conversation/types';
import type { AgentSearch } from '../../agents/search-of-agent';
import type { PlanRevision } from '../../outreach/records';
import type { MailDraft } from '../../outreach/texts/mail-edit';
import type { ProspectCompany } from '../../prospects/records';
import type { Trade } from '../../trade/example';
import type { AnswerResult, Reply } from '../answer/reply';

/** The user's question and everything that a script may use to answer it. */
export interface ScriptInput {
  /** The user's text, after his answers to what the assistant asked back: "波兰，帮我找客户". */
  text: string;
  /** The parts of `text`, then what the user has said about searches before, the latest first. */
  requests: string[];
  /** What the user has said just before, in full: "空运要多久" for "空运呢" after "海运要多久". */
  previous?: string | undefined;
  /** The settings of the chat's agent. */
  agentSearch?: AgentSearch;
  user_id: string;
  /** ISO time of the answer's start. */
  time: string;
  /** What the user sells, and to whom, with the facts that `text` states. */
  trade: Trade;
  /** Companies that the user attached to his text. */
  quotes: ComposerQuote[];
  /** The company that the chat mentioned last. */
  lastCompany?: string;
  /** The mails in the last answer that has any. */
  lastMails: MailDraft[];
  /** These mails before their last change. */
  earlierMails?: MailDraft[] | undefined;
  /** What the user has asked the chat's mails to say. */
  wishes?: string;
  /** What the chat has already asked the user to write in English. */
  askedInEnglish?: readonly string[];
  /** What the user has entered in a form, by the ids of its questions. */
  entered?: Readonly<Record<string, string>>;
  /** The same in the forms about the buyer's mail that the text answers. */
  told?: Readonly<Record<string, string>>;
  /** The text completes the request before it: "USD 85 FOB 宁波，30 天" for a reply, "我们做锁具" for a search. */
  completes?: string | undefined;
  /** The open offer to find buyers of the last answer. */
  offered?: ChatInterrupt | null | undefined;
  /** The last answer was a reply to a buyer. */
  followsReply?: boolean;
  /** The changes to all planned mails that a request asks for. */
  revisePlans?(input: ScriptInput): PlanRevision[];
  /** Translates a mail into Chinese. */
  translate?(mail: string): string;
  /** The same name gets the same id each time. */
  newId(kind: 'chat-card' | 'company' | 'approval' | 'report', name?: string): number;
  /** Points that may be spent; unlimited when absent. */
  points?: number;
  /** What answers tell about the user's own records, by their placeholders. */
  figures?: Readonly<Record<string, string>>;
  /** Remaining free background checks. */
  freeChecks: number;
  /** Whether the user's company has a knowledge base. */
  hasKnowledgeBase: boolean;
  /** Finds a company by name among the user's own. */
  findCompany(name: string): ProspectCompany | undefined;
  /** Whether the chat already shows customs records of this company. */
  hasRecords?(company: string): boolean;
  /** The latest mail from a company, or from any. */
  findReply?(company?: ProspectCompany): { company: string; person: string; text: string } | undefined;
  /** Whether the chat has a reply to an earlier mail from this person. */
  hasAnswered?(person: string): boolean;
  /** The latest list of companies in this chat. */
  lastList?: { id: number; title: string };
  /** The companies that the user means: quoted, named, a single one ("第二家", "这家"), else the latest list. */
  companies: ProspectCompany[];
  /** The same, including those of the list that are not in the places that the text names. */
  listed?: ProspectCompany[];
  /** Approvals and rejections that the user has asked to remember for today. */
  rememberedChoices: { checks?: RememberedChoice; contacts?: RememberedChoice };
}
export type RememberedChoice = 'approve' | 'reject';

/** Input of a script that continues after the user answered a question or approval. */
export interface AnsweredInput extends ScriptInput {
  /** The question or approval on which the answer waited. */
  interrupt: ChatInterrupt;
  answer: InterruptResumeValue;
  /** The selected or entered texts; empty when the user rejected. */
  texts: string[];
}

/** Whether the user chose the first option of an approval, which starts the work. */
export const isApproved = ({ answer, texts }: AnsweredInput): boolean =>
  texts.length > 0 && Number(answer.value) === 0;

/** Writes an answer into the reply. Scripts do not access the service, so that seeds can use them too. */
export type AnswerScript<Input extends ScriptInput = ScriptInput> = (
  reply: Reply,
  input: Input,
) => AnswerResult;
