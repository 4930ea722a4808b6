/*
 * Flattens chats into one array in which headers and conversations are sibling rows, told apart by
 * `rowType`. Conversations keep their input order within a group.
 */
import type { ChatConversation } from '@/navigation/types';

const PINNED_SECTION_ID = 'section-pinned';
const RECENT_SECTION_ID = 'section-recent';

export type ChatListRow =
  | { rowType: 'section-header'; id: typeof PINNED_SECTION_ID | typeof RECENT_SECTION_ID; title: string }
  | { rowType: 'conversation'; id: number; item: ChatConversation };

/** Builds the rows of a chat list: pinned chats, then the others, each under a header. */
export function buildGroupedChatListRows(
  chats: readonly ChatConversation[] | null | undefined,
): ChatListRow[] {
  const group = (
    id: typeof PINNED_SECTION_ID | typeof RECENT_SECTION_ID,
    title: string,
    isPinned: boolean,
  ): ChatListRow[] => {
    // A chat whose `is_pinned` is null or missing counts as recent, so each chat lands in exactly
    // one group.
    const rows = (chats ?? [])
      .filter((chat) => (chat.is_pinned === true) === isPinned)
      .map((item): ChatListRow => ({ rowType: 'conversation', id: item.id, item }));
    // An empty group gets no header, so null or empty chats give no rows.
    return rows.length ? [{ rowType: 'section-header', id, title }, ...rows] : [];
  };
  return [...group(PINNED_SECTION_ID, '已置顶', true), ...group(RECENT_SECTION_ID, '最近', false)];
}

/**
 * Headers don't count: one pinned and two recent chats make five rows but give 3.
 */
export const countChatListConversations = (rows: readonly ChatListRow[]): number =>
  rows.filter(({ rowType }) => rowType === 'conversation').length;
