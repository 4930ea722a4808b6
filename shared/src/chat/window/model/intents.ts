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
const isIncomplete = (prompt: string) => prompt.endsWith('： ');
/** The beginning of such a prompt (`outreach/workbench/model/step-facts.ts`), even if the user has removed the first words. */
const REQUEST = /(?:帮我)?(?:修改这条触达动作的文案：「|对(?:该|以上)公司的触达计划进行以下修改)/g;
const UNTOUCHED_LAST_LINE =
  /(?:^|\n)帮我(?:修改这条触达动作的文案：「.*第 \d+ 封」|对(?:该|以上)公司的触达计划进行以下修改)： $/;

/**
 * Inserts a prompt before the typed text, in place of the previous one. If that text has a request already, a prompt that the user
 * completes comes after it, where the cursor is.
 */
export function insertPrompt(preset: string, typed: string, previousPrompt: string): string {
  // After a restart, the previous prompt is unknown.
  const isChanged = isIncomplete(previousPrompt) && !typed.endsWith(previousPrompt);
  const text = isChanged ? typed : typed.replace(UNTOUCHED_LAST_LINE, '');
  // What the user has added below a request belongs to it.
  const isExtended = text !== previousPrompt && previousPrompt.search(REQUEST) >= 0;
  const isReplaced = previousPrompt !== '' && !isExtended && `${text}\n`.startsWith(`${previousPrompt}\n`);
  const rest = isReplaced ? text.slice(previousPrompt.length + 1) : text;
  const lastRequest = isIncomplete(preset) ? [...rest.matchAll(REQUEST)].at(-1) : undefined;
  if (lastRequest) return rest.startsWith(preset, lastRequest.index) ? rest : `${rest.trimEnd()}\n${preset}`;
  return rest.startsWith(preset) ? rest : prependText(preset, rest);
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
