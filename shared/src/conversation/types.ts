import type { ChatId } from '@/routing/chat-link';

// Types shared by streams, composer, chat window and cards.

export type { ChatId };

/** A company that a message refers to ("quotes"), not a price quotation. */
export interface ComposerQuote {
  type: 'company_basic';
  id: number;
  display_name: string;
}

/**
 * Always compared as text. Numbers come from the service; messages that it does not know yet have a text id.
 */
export type MessageId = number | string;

/** An uploaded attachment of a message. */
export interface ChatMessageFile {
  key: string;
  mime_type: string;
  origin_file_name: string;
  size_bytes?: number | null;
}

/** A file of the library attached to a message. */
export interface FileReference {
  source: 'kb' | 'report' | 'attachment';
  key: string;
  kb_path?: string;
  file_id?: number;
  origin_file_name: string;
  mime_type: string;
  size_bytes?: number | null;
}

/** What a message asks of the service besides its text. */
export interface SearchOptions {
  is_tendata_enabled?: boolean | undefined;
  is_hunter_enabled?: boolean | undefined;
  contacts_choice?: string | undefined;
  execution_source?: string | undefined;
}

/**
 * USER: a question. SYSTEM: an answer of the assistant. The others are answers that the user stopped, that failed, or
 * whose content is not allowed.
 */
export type ChatMessageType = 'USER' | 'SYSTEM' | 'CANCELLED' | 'ERROR' | 'VIOLATION';

/** One message. Lists of messages are oldest first, and neither lists nor messages are changed in place. */
export interface ChatMessage {
  id: MessageId;
  chat_id?: number;
  type: ChatMessageType;
  /** The text, in markdown. */
  message: string;
  /** The assistant's working steps as text; `readTimeline` parses them. */
  status?: string;
  created_at?: string;
  /** The assistant is working and has not written any text yet. */
  thinking?: boolean;
  thinking_seconds?: number;
  /** The answer is not complete yet. */
  isGenerating?: boolean;
  /** A message of the user that the service has not confirmed yet. */
  waiting?: boolean;
  /** The service rejected or never received it; the user can send it again. */
  failed?: boolean;
  /** Why the service has rejected it, for the user. */
  refusal?: string | undefined;
  /**
   * The stored message that preceded this one when it was first sent; null if the chat was empty, missing if unknown. An equal
   * message that the service has stored after that one is a copy of this one.
   */
  after?: MessageId | null;
  /** How it was sent. Kept until the service has it, because it can be sent again until then. */
  sentWith?: SearchOptions;
  /** A tool that the assistant runs is writing `tool_text`. */
  tool_generating?: boolean;
  tool_text?: string;
  bind_needed?: boolean;
  report_generating?: boolean;
  /** The part of the report written so far. */
  report_preview_markdown?: string;
  report_markdown?: string;
  report_key?: string | null;
  report_name?: string | null;
  quotes?: ComposerQuote[] | null;
  files?: (ChatMessageFile | FileReference)[];
  /** Each text is the JSON of one action; `results/actions.ts` reads them. */
  actions?: string[];
  interrupts?: (ChatInterrupt | null)[];
  intent?: string[];
  kb_used?: boolean;
  total_points?: string | number;
  points_details?: { title: string; points: number }[];
  feedback_type?: 'LIKE' | 'DISLIKE' | null;
}

export interface InterruptOption {
  label: string;
  value?: number | string | null;
  credit?: number;
  tags?: Record<string, string>;
}
export interface InterruptQuestion {
  id: string | number;
  question: string;
  options?: { label: string; description?: string }[];
  multi_select?: boolean;
}
/** A question to the user within an answer, or a request to approve costs. */
export interface ChatInterrupt {
  approval_scope?: string;
  approval_id?: string | number | null;
  message?: string;
  options?: InterruptOption[];
  questions?: InterruptQuestion[] | null;
  charge_details?: { label: string; max_points?: number }[];
  free_remaining?: number;
  point_price?: number;
  allow_text_input?: boolean;
  allow_reject?: boolean;
  allow_remember_today?: boolean;
  remember_label?: string;
  /** Offset in the answer's text where the question is shown, relative to the previous question. */
  start_index?: number;
  /** The user's answer. */
  resume_value?: InterruptResumeValue | null;
  interrupted_at?: string;
  thinking_seconds?: number;
  resumed_at?: string | null;
}
export interface InterruptResumeValue {
  type: 'selection' | 'text_input' | 'reject' | 'ask_user_batch';
  value: number | string | null;
  approval_id: string | number | null;
  remember_today: boolean;
  resume_at: string;
}

/** The open question that the composer shows. */
export interface ComposerInterrupt {
  messageId: MessageId;
  chatId: number;
  interruptIndex: number;
  payload: ChatInterrupt;
}

/** A list of prospects that an answer produced. */
export interface ChatCard {
  id: number;
  chat_id?: number;
  chat_messages_id?: number;
  user_id?: string;
  title?: string;
  type?: string;
  discover_params?: unknown;
  status?: string;
  created_at?: string;
  updated_at?: string;
}
export interface ActionCompanyBasic {
  id: number;
  user_id: string;
  display_name: string;
  title?: string;
  status?: string;
  created_at?: string;
  updated_at?: string;
  chat_id?: number;
  chat_message_id?: number;
}

// An "action" is a result of an answer, shown as a card in its text.
interface AnchoredAction {
  /** The offset in the answer's text after which the result is shown. */
  index: number;
}
export type ReportMessageAction = AnchoredAction & {
  type: 'report';
  key?: string;
  name?: string;
  status?: string;
  created_at?: string;
  updated_at?: string;
};
export type ChatCardMessageAction = AnchoredAction & { type: 'chat_card'; card: ChatCard };
export type CompanyBasicMessageAction = AnchoredAction & {
  type: 'company_basic';
  companyBasic: ActionCompanyBasic;
};
export type TendataMessageAction = AnchoredAction & {
  type: 'tendata';
  /** Unparsed customs records; `results/customs-record.ts` parses them. */
  record: unknown[];
  record_size?: number[];
  company_name?: string;
};
export type ChatMessageAction =
  | ReportMessageAction
  | ChatCardMessageAction
  | CompanyBasicMessageAction
  | TendataMessageAction;
