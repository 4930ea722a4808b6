import type { ChatMessage } from '@/conversation/types';
import type { Operation } from '../credit/operations';
import type { PlanRevision } from '../outreach/records';
import type { ProspectCompany } from '../prospects/records';

/** A conversation as the chat list shows it. */
export interface ChatRecord {
  id: number;
  user_id: string;
  name: string;
  created_at: string;
  updated_at: string;
  last_message_created_at: string;
  latest_message: string;
  is_pinned: boolean;
  agent_id: number | null;
  agent_name: string | null;
  agent_type: string | null;
  agent_avatar_url: string | null;
  /** The outreach that its answers change; lists of chats leave it out. */
  revises?: string;
  inquirer_name: string | null;
  inquirer_position: string | null;
  inquirer_company_name: string | null;
  inquirer_country: string | null;
  company_name: string | null;
  prospect_company_count: number;
  report_count: number;
  contacts_auto_approve_before: string | null;
  contacts_auto_reject_before: string | null;
  background_check_auto_approve_before: string | null;
  background_check_auto_reject_before: string | null;
}

/** A message as the client reads it. */
export interface StoredMessage extends ChatMessage {
  id: number;
  chat_id: number;
  created_at: string;
}

/** What the assistant sends; which fields it has depends on its type. */
export interface FrameData {
  type?: string;
  mid?: number;
  v?: unknown;
  [field: string]: unknown;
}

/** Data of other domains that come into being with a frame. */
export interface Outcome {
  companies?: ProspectCompany[];
  /** This list is searched for again: what it holds so far is of earlier rounds. */
  round?: number;
  report?: { key: string; name: string; markdown: string };
  points?: { title: Operation; points: number }[];
  /** How many companies, contacts or the like the points were spent on. */
  items?: number;
  /** Background checks taken from the free allowance. */
  freeChecks?: number;
  /** Companies to go on with; the client learns of them when it reads the message. */
  batch?: { id: number; display_name: string }[];
  /** The plan of a company changes. */
  revision?: PlanRevision;
}

export interface TimedFrame {
  /** Milliseconds after the answer's start. */
  at: number;
  data: FrameData;
  outcome?: Outcome;
}

/** An answer that is being given; it goes on whether or not anybody reads it. */
export interface Turn {
  /** First half of its frames' ids; rises from turn to turn, also when a world starts afresh. */
  id: number;
  chat_id: number;
  /** The assistant's message that it writes. */
  mid: number;
  started_at: number;
  frames: TimedFrame[];
  /** How many frames the stored message holds already. */
  heard: number;
}
