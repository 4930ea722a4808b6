import type { ChatMessage } from '@/conversation/types';
import type { Operation } from '../credit/operations';
import type { PlanRevision } from '../outreach/records';
import type { ProspectCompany } from '../prospects/records';

/** A new conversation, as the chat list shows it. */
export const newChat = (id: number, user_id: string, name: string, at: string) => ({
  id,
  user_id,
  name,
  created_at: at,
  updated_at: at,
  last_message_created_at: at,
  latest_message: '',
  is_pinned: false,
  agent_id: null as number | null,
  agent_name: null as string | null,
  agent_type: null as string | null,
  agent_avatar_url: null as string | null,
  inquirer_name: null as string | null,
  inquirer_position: null as string | null,
  inquirer_company_name: null as string | null,
  inquirer_country: null as string | null,
  company_name: null as string | null,
  prospect_company_count: 0,
  report_count: 0,
  contacts_auto_approve_before: null as string | null,
  contacts_auto_reject_before: null as string | null,
  background_check_auto_approve_before: null as string | null,
  background_check_auto_reject_before: null as string | null,
});
export interface ChatRecord extends ReturnType<typeof newChat> {
  /** What the chat is for changing, such as "mission 7" for the planned mails of a company. Chat lists omit such chats. */
  revises?: string;
}

/** A message as the client reads it. */
export interface StoredMessage extends ChatMessage {
  id: number;
  chat_id: number;
  created_at: string;
}

/** Payload of a stream frame; which fields it has depends on its type. */
export interface FrameData {
  /** `f`: answer text, `i`: steps of the work, `t`: tool text, `rc`: report text, `e`: error; the others are whole words. */
  type?: string;
  /** The id of the answer's message. */
  mid?: number;
  v?: unknown;
  [field: string]: unknown;
}

/** Changes to other domains' data that take effect with a frame. */
export interface Outcome {
  companies?: ProspectCompany[];
  /** Id of a list that is searched again; its current companies are marked as results of earlier rounds. */
  round?: number;
  report?: { key: string; name: string; markdown: string };
  points?: { title: Operation; points: number }[];
  /** Number of companies, contacts or the like that the points were spent on. */
  items?: number;
  /** Number of background checks taken from the free allowance. */
  freeChecks?: number;
  /** Companies for a follow-up action; the client reads them from the stored message, not from the stream. */
  batch?: { id: number; display_name: string }[];
  /** New target countries of the chat's agent. */
  agentCountries?: string;
  /** Changes to companies' outreach plans. */
  revisions?: PlanRevision[];
}

export interface TimedFrame {
  /** Milliseconds after the start of the answer. */
  at: number;
  data: FrameData;
  outcome?: Outcome;
}

/** An answer in progress. It continues whether or not a client reads the stream. */
export interface Turn {
  /** First half of the frames' event ids. Rises with each turn, also after a reset of the world. */
  id: number;
  chat_id: number;
  /** Id of the assistant's message that the turn writes. */
  mid: number;
  started_at: number;
  frames: TimedFrame[];
  /** Number of frames already applied to the stored message. */
  appliedCount: number;
}
