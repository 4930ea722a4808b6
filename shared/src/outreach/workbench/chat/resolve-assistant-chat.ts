import { belongsToAnother } from '@/core/ownership';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import { isNewChat } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';
import { readUtc } from '@/platform/time';
import type { OutreachAssistant } from '../../model/assistant';

export type AssistantChat =
  | { kind: 'select'; chatId: number }
  /** The chat that is about to begin is already this assistant's. */
  | { kind: 'reuse_temp' }
  | { kind: 'create_temp' };

const timeOf = ({ last_message_created_at, created_at }: ChatConversation): number =>
  readUtc(last_message_created_at || created_at)?.getTime() ?? Number.NaN;

/** In which chat one talks with an assistant: the one of its work, else its newest, else a new one. */
export function resolveOutreachAssistantChat({
  agentId,
  scheduleChatId,
  conversations,
}: {
  agentId: number;
  scheduleChatId?: number | null | undefined;
  conversations: readonly ChatConversation[];
}): AssistantChat {
  const stored = conversations.filter(({ id }) => !isNewChat(id));
  const ofWork = scheduleChatId && stored.find(({ id }) => String(id) === String(scheduleChatId));
  if (ofWork) return { kind: 'select', chatId: ofWork.id };
  const isTheirs = (chat: ChatConversation) =>
    chat.agent_id !== undefined && chat.agent_id !== null && chat.agent_id === agentId;
  const [first, ...others] = stored.filter(isTheirs);
  if (first) {
    const newest = others.reduce((best, chat) => {
      const [time, known] = [timeOf(chat), timeOf(best)];
      return !Number.isNaN(time) && (Number.isNaN(known) || time > known) ? chat : best;
    }, first);
    return { kind: 'select', chatId: newest.id };
  }
  const temporary = conversations.find(({ id }) => isNewChat(id));
  return { kind: temporary && isTheirs(temporary) ? 'reuse_temp' : 'create_temp' };
}

/** The user's own talk with an assistant. An administrator's list also holds those of its owner, in which only they can ask. */
export const ownTalkWith = (
  whose: OutreachAssistant | undefined,
  { conversations, userInfo }: Pick<NavigationContextValue, 'conversations' | 'userInfo'>,
): AssistantChat =>
  resolveOutreachAssistantChat({
    agentId: whose?.id ?? 0,
    scheduleChatId: whose?.schedule_chat_id,
    conversations: conversations.filter((chat) => !belongsToAnother(chat, userInfo?.user_id)),
  });
