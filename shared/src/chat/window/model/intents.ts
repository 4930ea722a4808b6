import type { ChatConversation } from '@/navigation/types';
import { normalizeChatId } from '@/routing/chat-link';
import type { ComposerExtras, ComposerIntent } from '@/conversation/chat-context';
import { prependText } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { NEW_CHAT_ID } from '@/navigation/new-chat';
import { isOwnChat } from './flags';

// A composer intent is a request of another screen, such as a question about a company.

export type ChatChoice =
  | { kind: 'stay' }
  | { kind: 'agent'; agentId: number; name: string }
  | { kind: 'new'; isFallback: boolean }
  | { kind: 'select'; chatId: number };

/** Turns a request into an unsent draft in a new chat. */
export function toDraftInNewChat(intent: ComposerIntent): ComposerIntent {
  const { targetConversationId: _, reuseCurrentConversation: __, ...rest } = intent;
  return { ...rest, forceNewChat: true, autoSend: false };
}

/** Returns true if a request names a chat missing from the list; it may have been created on another device. */
export function targetsUnlistedChat(
  { reuseCurrentConversation, agentId, forceNewChat, targetConversationId }: ComposerIntent,
  conversations: readonly ChatConversation[],
): boolean {
  const targetId = normalizeChatId(targetConversationId);
  if (!targetId || reuseCurrentConversation || agentId || forceNewChat) return false;
  return !conversations.some(({ id }) => String(id) === targetId);
}

/** Colleagues' chats are read-only; a request for one becomes a draft in a new chat. */
export function avoidForeignChats(
  intent: ComposerIntent,
  navigation: Pick<NavigationContextValue, 'conversations' | 'selectedConversation'>,
  userId: string | null,
): ComposerIntent {
  const { targetConversationId, reuseCurrentConversation } = intent;
  if (!reuseCurrentConversation && (intent.agentId || intent.forceNewChat)) return intent;
  const targetId = normalizeChatId(targetConversationId);
  const currentChat = reuseCurrentConversation ? navigation.selectedConversation : null;
  const targetChat = targetId
    ? navigation.conversations.find(({ id }) => String(id) === targetId)
    : currentChat;
  if (!targetChat || isOwnChat({ chatId: targetChat.id, chatOwner: targetChat.user_id ?? null, userId }))
    return intent;
  return toDraftInNewChat(intent);
}

/** Returns the chat in which a request is handled. */
export function chooseChat(intent: ComposerIntent, conversations: readonly ChatConversation[]): ChatChoice {
  const { reuseCurrentConversation, agentId, agentName, forceNewChat, targetConversationId: target } = intent;
  const targetId = Number(normalizeChatId(target));
  // `reuseCurrentConversation` rules out a new chat, so the target exists even if it is not listed yet.
  if (reuseCurrentConversation) return targetId ? { kind: 'select', chatId: targetId } : { kind: 'stay' };
  if (agentId) return { kind: 'agent', agentId, name: agentName || '新对话' };
  if (forceNewChat) return { kind: 'new', isFallback: false };
  return targetId && conversations.some(({ id }) => String(id) === String(targetId))
    ? { kind: 'select', chatId: targetId }
    : { kind: 'new', isFallback: true };
}

/**
 * Returns true if an embedded window handles a request. It cannot open other chats; requests for those wait
 * for the chat page.
 */
export function isForEmbeddedChat(intent: ComposerIntent, chatId: number): boolean {
  const { reuseCurrentConversation, agentId, forceNewChat, targetConversationId } = intent;
  const targetId = normalizeChatId(targetConversationId);
  if (reuseCurrentConversation && !targetId) return true;
  return targetId === String(chatId) && (reuseCurrentConversation || !(agentId || forceNewChat));
}

/**
 * Inserts a prompt before the typed text. Replaces the previous prompt if it is unchanged, and does not
 * insert the same prompt twice.
 */
export function insertPrompt(preset: string, typed: string, previousPrompt: string): string {
  if (typed.startsWith(preset)) return typed;
  const hasPreviousPrompt = previousPrompt !== '' && `${typed}\n`.startsWith(`${previousPrompt}\n`);
  return prependText(preset, hasPreviousPrompt ? typed.slice(previousPrompt.length + 1) : typed);
}

/** Returns the part of a request that the composer handles after the chat has been opened; bound to that chat. */
export function getComposerExtras(intent: ComposerIntent, choice: ChatChoice): ComposerExtras | null {
  const { autoSend = false, presetImages = [], presetChatInput, quotes = [] } = intent;
  if (!autoSend && !presetImages.length) return null;
  return {
    presetImages,
    autoSend,
    ...(presetChatInput === undefined ? {} : { prompt: presetChatInput }),
    ...(autoSend ? { promptQuotes: quotes } : {}),
    ...(choice.kind === 'stay'
      ? {}
      : { expectedConversationId: choice.kind === 'select' ? choice.chatId : NEW_CHAT_ID }),
  };
}
