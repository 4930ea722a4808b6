import type { ChatConversation } from '@/navigation/types';
import { normalizeChatId } from '@/routing/chat-link';
import type { ComposerExtras, ComposerIntent } from '@/conversation/chat-context';
import { prependText } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isOwnChat } from './flags';

// A composer intent is a request of another screen, such as a question about a company.

/** The chat in which a request is handled. */
export type ChatChoice =
  | { kind: 'stay' }
  | { kind: 'agent'; agentId: number; name: string }
  | { kind: 'new'; isFallback: boolean }
  | { kind: 'select'; chatId: number };

/** Returns the chat that a request asks for. "find": it may no longer exist. */
function getTarget(intent: ComposerIntent): ChatChoice | { kind: 'find'; chatId: number } {
  const { reuseCurrentConversation, agentId, agentName, forceNewChat, targetConversationId } = intent;
  const chatId = Number(normalizeChatId(targetConversationId));
  if (reuseCurrentConversation) return chatId ? { kind: 'select', chatId } : { kind: 'stay' };
  if (agentId) return { kind: 'agent', agentId, name: agentName || '新对话' };
  if (forceNewChat) return { kind: 'new', isFallback: false };
  return chatId ? { kind: 'find', chatId } : { kind: 'new', isFallback: true };
}

const isListed = (chatId: number, conversations: readonly ChatConversation[]): boolean =>
  conversations.some(({ id }) => id === chatId);

export function chooseChat(intent: ComposerIntent, conversations: readonly ChatConversation[]): ChatChoice {
  const target = getTarget(intent);
  if (target.kind !== 'find') return target;
  const { chatId } = target;
  return isListed(chatId, conversations) ? { kind: 'select', chatId } : { kind: 'new', isFallback: true };
}

/** Returns true if a request names a chat missing from the list; it may have been created on another device. */
export function targetsUnlistedChat(
  intent: ComposerIntent,
  conversations: readonly ChatConversation[],
): boolean {
  const target = getTarget(intent);
  return target.kind === 'find' && !isListed(target.chatId, conversations);
}

/**
 * Returns true if an embedded window handles a request. It cannot open other chats; requests for those wait
 * for the chat page.
 */
export function isForEmbeddedChat(intent: ComposerIntent, chatId: number): boolean {
  const target = getTarget(intent);
  return target.kind === 'stay' || ('chatId' in target && target.chatId === chatId);
}

/** Turns a request into an unsent draft in a new chat. */
export function toDraftInNewChat(intent: ComposerIntent): ComposerIntent {
  const { targetConversationId: _, reuseCurrentConversation: __, ...rest } = intent;
  return { ...rest, forceNewChat: true, autoSend: false };
}

/** Colleagues' chats are read-only; a request for one becomes a draft in a new chat. */
export function avoidForeignChats(
  intent: ComposerIntent,
  {
    conversations,
    selectedConversation,
  }: Pick<NavigationContextValue, 'conversations' | 'selectedConversation'>,
  userId: string | null,
): ComposerIntent {
  const target = getTarget(intent);
  const chat =
    target.kind === 'stay'
      ? selectedConversation
      : conversations.find(({ id }) => 'chatId' in target && id === target.chatId);
  return !chat || isOwnChat({ chatId: chat.id, chatOwner: chat.user_id ?? null, userId })
    ? intent
    : toDraftInNewChat(intent);
}

/** Whether the user completes a prompt: "帮我修改…： ". */
const isOpen = (prompt: string) => prompt.endsWith('： ');

/**
 * Inserts a prompt before the typed text, in place of the previous one. If that text has a request already, an open prompt comes
 * after it, where the cursor is.
 */
export function insertPrompt(preset: string, typed: string, previousPrompt: string): string {
  const text = typed.replace(/(^|\n)帮我.*： $/, '');
  const isReplaced =
    previousPrompt !== '' && !isOpen(previousPrompt) && `${text}\n`.startsWith(`${previousPrompt}\n`);
  const rest = isReplaced ? text.slice(previousPrompt.length + 1) : text;
  // An open prompt for the same mail may have been followed by one for another.
  if (rest.startsWith(preset, isOpen(preset) ? rest.lastIndexOf('帮我') : 0)) return rest;
  return isOpen(preset) && rest.includes('：') ? `${rest.trimEnd()}\n${preset}` : prependText(preset, rest);
}

/**
 * Returns the part of a request that the composer handles. It is bound to the chat opened for it: if that has no composer, the
 * next chat must not send the prompt.
 */
export function getComposerExtras(intent: ComposerIntent, chatId: number): ComposerExtras | null {
  const { autoSend = false, presetImages = [], presetChatInput, quotes = [] } = intent;
  if (!autoSend && !presetImages.length) return null;
  return {
    presetImages,
    autoSend,
    ...(presetChatInput === undefined ? {} : { prompt: presetChatInput }),
    ...(autoSend ? { promptQuotes: quotes } : {}),
    expectedConversationId: chatId,
  };
}
