import { apiCall, ApiFailure, readList } from '@/core/http';
import type { ChatId, ChatMessage } from '../types';
import { readMessages } from './read-message';

interface Page {
  data?: object[];
  has_more?: boolean;
  last_message_id?: string | number | null;
}
type Cursor = string | number | undefined;

interface ReadPages {
  messages: ChatMessage[];
  /** The message before the last page; undefined if that page begins the chat. */
  lastPageCursor: Cursor;
}

/** Reads all pages after a cursor, oldest first. Throws if a page fails. */
export async function loadMessagesFromServer(
  chatId: ChatId,
  { after, groupId }: { after?: Cursor; groupId?: number | null | undefined } = {},
): Promise<ReadPages> {
  const messages: ChatMessage[] = [];
  let lastPageCursor = after;
  for (;;) {
    const query = {
      ...(groupId ? { group_id: groupId } : {}),
      ...(lastPageCursor === undefined ? {} : { last_message_id: lastPageCursor }),
    };
    const response = await apiCall<Page>(`/chats/${chatId}/messages`, {}, query);
    const page = readList(response, ({ data, ...next }) => ({ items: data, ...next }));
    if (page.error !== undefined) throw new ApiFailure(page);
    const { items, has_more, last_message_id } = page.data;
    for (const message of readMessages(items)) messages.push(message);
    if (!has_more || !last_message_id || last_message_id === lastPageCursor)
      return { messages, lastPageCursor };
    lastPageCursor = last_message_id;
  }
}
