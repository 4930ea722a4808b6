import { belongsToAnother } from '@/core/ownership';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { readUtc } from '@/platform/time';
import type { OutreachAssistant } from '../../model/assistant';

export type AssistantChat =
  | { kind: 'select'; chatId: number }
  /** The new, unsaved chat already belongs to this assistant. */
  | { kind: 'reuse_temp' }
  | { kind: 'create_temp' };

const timeOf = ({ last_message_created_at, created_at }: ChatConversation): number =>
  readUtc(last_message_created_at || created_at)?.getTime() ?? Number.NEGATIVE_INFINITY;

/** The chat to use with an assistant: that of its schedule, else its newest, else a new one. */
export function resolveOutreachAssistantChat({
  agentId,
  scheduleChatId,
  conversations,
}: {
  agentId: number;
  scheduleChatId: number | null | undefined;
  conversations: readonly ChatConversation[];
}): AssistantChat {
  const stored = conversations.filter(({ id }) => !isNewChat(id));
  const scheduleChat = stored.find(({ id }) => id === scheduleChatId);
  if (scheduleChat) return { kind: 'select', chatId: scheduleChat.id };
  const belongsToAgent = (chat: ChatConversation) => chat.agent_id === agentId;
  const [first, ...others] = stored.filter(belongsToAgent);
  if (first) {
    const newest = others.reduce((best, chat) => (timeOf(chat) > timeOf(best) ? chat : best), first);
    return { kind: 'select', chatId: newest.id };
  }
  const temporary = conversations.find(({ id }) => isNewChat(id));
  return { kind: temporary && belongsToAgent(temporary) ? 'reuse_temp' : 'create_temp' };
}

/**
 * The user's own chat with an assistant. An administrator's list also contains the owner's chats, in which only the owner
 * can write.
 */
export const findOwnChat = (
  agent: OutreachAssistant | undefined,
  { conversations, userInfo }: Pick<NavigationContextValue, 'conversations' | 'userInfo'>,
): AssistantChat =>
  resolveOutreachAssistantChat({
    agentId: agent?.id ?? 0,
    scheduleChatId: agent?.schedule_chat_id,
    conversations: conversations.filter((chat) => !belongsToAnother(chat, userInfo?.user_id)),
  });
