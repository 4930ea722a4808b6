import { isNewChat } from './new-chat';
import type { ChatConversation } from './types';

/** Unsent texts by the chat that they belong to. */
export type Drafts = Readonly<Record<string, string>>;

/** Returns the key of a chat's draft. The unsaved new chat has a draft per agent. */
export const draftKey = (chat: Pick<ChatConversation, 'id' | 'agent_id'> | null): string =>
  chat && !isNewChat(chat.id) ? String(chat.id) : `new${chat?.agent_id ? `_${chat.agent_id}` : ''}`;

/**
 * Marks text that a window has sent in a new chat before the chat exists. It is stored beside the draft, so that a
 * restart can restore it.
 */
export const sentTextKey = (chat: ChatConversation | null, windowId: string): string =>
  `${draftKey(chat)}_sent${windowId}`;
export const withoutSentSuffix = (key: string): string => key.replace(/_sent.*/, '');

export function withDraft(drafts: Drafts, key: string, text: string): Drafts {
  const { [key]: _, ...others } = drafts;
  return text ? { ...others, [key]: text } : others;
}

/** Puts restored text in front of what was typed since, so that neither is lost. */
export const prependText = (text: string, typed: string): string =>
  text && typed.trim() && typed !== text ? `${text}\n${typed}` : text || typed;
