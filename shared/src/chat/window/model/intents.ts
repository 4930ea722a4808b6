import type { ChatConversation } from '@/navigation/types';
import { normalizeChatId } from '@/routing/chat-link';
import type { ComposerExtras, ComposerIntent } from '@/conversation/chat-context';
import { prependText } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isOwnChat } from './flags';

const NEW_CHAT = -1;

export type ChatChoice =
  | { kind: 'stay' }
  | { kind: 'agent'; agentId: number; name: string }
  | { kind: 'new'; isFallback: boolean }
  | { kind: 'select'; chatId: number };

/** Puts a request into the text box of a new chat, for the user to look at and send. */
export function heldInNewChat(intent: ComposerIntent): ComposerIntent {
  const { targetConversationId: _, reuseCurrentConversation: __, ...rest } = intent;
  return { ...rest, forceNewChat: true, autoSend: false };
}

/** Whether a request names a chat that the list does not hold, perhaps because another device began it since. */
export function namesUnlistedChat(
  { reuseCurrentConversation, agentId, forceNewChat, targetConversationId }: ComposerIntent,
  conversations: readonly ChatConversation[],
): boolean {
  const wanted = normalizeChatId(targetConversationId);
  if (!wanted || reuseCurrentConversation || agentId || forceNewChat) return false;
  return !conversations.some(({ id }) => String(id) === wanted);
}

/** A colleague's chat is read-only, so a request for one is held in a new chat. */
export function keepToOwnChats(
  intent: ComposerIntent,
  shell: Pick<NavigationContextValue, 'conversations' | 'selectedConversation'>,
  userId: string | null,
): ComposerIntent {
  const { targetConversationId, reuseCurrentConversation } = intent;
  if (!reuseCurrentConversation && (intent.agentId || intent.forceNewChat)) return intent;
  const wanted = normalizeChatId(targetConversationId);
  const open = reuseCurrentConversation ? shell.selectedConversation : null;
  const place = wanted ? shell.conversations.find(({ id }) => String(id) === wanted) : open;
  if (!place || isOwnChat({ chatId: place.id, chatOwner: place.user_id ?? null, userId })) return intent;
  return heldInNewChat(intent);
}

/** In which chat a request for the composer is to be carried out. */
export function chooseChat(intent: ComposerIntent, conversations: readonly ChatConversation[]): ChatChoice {
  const { reuseCurrentConversation, agentId, agentName, forceNewChat, targetConversationId: target } = intent;
  const wanted = Number(normalizeChatId(target));
  // Whoever rules out a new chat knows the one that they name, even before the list holds it.
  if (reuseCurrentConversation) return wanted ? { kind: 'select', chatId: wanted } : { kind: 'stay' };
  if (agentId) return { kind: 'agent', agentId, name: agentName || '新对话' };
  if (forceNewChat) return { kind: 'new', isFallback: false };
  return wanted && conversations.some(({ id }) => String(id) === String(wanted))
    ? { kind: 'select', chatId: wanted }
    : { kind: 'new', isFallback: true };
}

/**
 * Whether a window beside other things carries a request out. It opens no other chat: what is meant for one waits for
 * the chat's own screen.
 */
export function isForEmbedded(intent: ComposerIntent, chatId: number): boolean {
  const { reuseCurrentConversation, agentId, forceNewChat, targetConversationId } = intent;
  const wanted = normalizeChatId(targetConversationId);
  if (reuseCurrentConversation && !wanted) return true;
  return wanted === String(chatId) && (reuseCurrentConversation || !(agentId || forceNewChat));
}

/**
 * What the box holds once a prompt has been put into it. The user's own words stay behind it; a former prompt that
 * nobody has touched gives way, and one that stands there already does not come twice.
 */
export function withPreset(preset: string, typed: string, former: string): string {
  if (typed.startsWith(preset)) return typed;
  const hasFormer = former !== '' && `${typed}\n`.startsWith(`${former}\n`);
  return prependText(preset, hasFormer ? typed.slice(former.length + 1) : typed);
}

/** What is left for the composer to do; it belongs to the chat that was really opened, never to a missing one. */
export function extrasOf(intent: ComposerIntent, choice: ChatChoice): ComposerExtras | null {
  const { autoSend = false, presetImages = [], presetChatInput, quotes = [] } = intent;
  if (!autoSend && !presetImages.length) return null;
  return {
    presetImages,
    autoSend,
    ...(presetChatInput === undefined ? {} : { prompt: presetChatInput }),
    ...(autoSend ? { about: quotes } : {}),
    ...(choice.kind === 'stay'
      ? {}
      : { expectedConversationId: choice.kind === 'select' ? choice.chatId : NEW_CHAT }),
  };
}
