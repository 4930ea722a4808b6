import { isNewChat } from './new-chat';
import type { ChatConversation } from './types';

/** Texts that were not sent yet, by the chat that they belong to. */
export type Drafts = Readonly<Record<string, string>>;

/** The unsaved chat has one for each agent, since another agent is another chat. */
export const draftKey = (chat: Pick<ChatConversation, 'id' | 'agent_id'> | null): string =>
  chat && !isNewChat(chat.id) ? String(chat.id) : `new${chat?.agent_id ? `_${chat.agent_id}` : ''}`;

/** Beside a draft stands what has been sent from it but has no chat yet: a restart brings that back too. */
const SENT = '_sent';
export const sentKey = (chat: ChatConversation | null): string => draftKey(chat) + SENT;
export const boxOf = (key: string): string => (key.endsWith(SENT) ? key.slice(0, -SENT.length) : key);

export function withDraft(drafts: Drafts, key: string, text: string): Drafts {
  const { [key]: _, ...others } = drafts;
  return text ? { ...others, [key]: text } : others;
}

/** Nothing is written over: what comes back stands in front of what has been typed since. */
export const inFrontOf = (text: string, typed: string): string =>
  typed.trim() && typed !== text ? `${text}\n${typed}` : text;
