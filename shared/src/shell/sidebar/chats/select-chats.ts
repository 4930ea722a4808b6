import { normalizeForSearch } from '@/platform/normalize-for-search';
import { readUtc } from '@/platform/time';
import { isNewChat, NEW_CHAT_ID } from '@/navigation/new-chat';
import type { ChatConversation } from '@/navigation/types';

interface ChatFilter {
  search: string;
  /** Only this member's chats; null means all members. */
  memberId: string | null;
  /** Includes the chat that has no message yet; with an agent it is always included. */
  showsNewChat: boolean;
}

/** Leaves out the chats of outreach assistants, which are shown with their assistant. */
const filterVisibleChatConversations = (chats: readonly ChatConversation[]): ChatConversation[] =>
  chats.filter(({ agent_type }) => agent_type !== 'linkedin_outreach');

const matches = (chat: ChatConversation, search: string): boolean =>
  [
    chat.inquirer_name,
    chat.inquirer_position,
    chat.inquirer_company_name,
    chat.latest_message,
    chat.name,
    chat.company_name,
    `${chat.id}`,
  ].some((text) => normalizeForSearch(text).includes(search));

const isListed = ({ id, agent_id, isGroup }: ChatConversation, showsNewChat: boolean): boolean =>
  !isGroup && (showsNewChat || id > 0 || Boolean(agent_id));

/** Each record is read once, because an account can have thousands. */
const times = new WeakMap<ChatConversation, number>();
function timeOf(chat: ChatConversation): number {
  let time = times.get(chat);
  if (time === undefined) {
    time = readUtc(chat.last_message_created_at ?? chat.updated_at ?? chat.created_at)?.getTime() ?? 0;
    times.set(chat, time);
  }
  return time;
}
const rankOf = ({ id, is_pinned }: ChatConversation): number => (isNewChat(id) ? 0 : is_pinned ? 1 : 2);

/** Filters and sorts the chats for the list: the new chat, pinned ones, then the latest. */
export function selectChats(
  chats: readonly ChatConversation[],
  { search, memberId, showsNewChat }: ChatFilter,
): ChatConversation[] {
  const text = normalizeForSearch(search);
  return filterVisibleChatConversations(chats)
    .filter(
      (chat) =>
        isListed(chat, showsNewChat) &&
        (memberId === null || chat.id === NEW_CHAT_ID || String(chat.user_id) === memberId) &&
        (!text || matches(chat, text)),
    )
    .toSorted((one, other) => rankOf(one) - rankOf(other) || timeOf(other) - timeOf(one));
}
