import { apiCall, readBody, readList, type ApiResult } from '@/core/http';
import { belongsToAnother } from '@/core/ownership';
import { getGlobalAuthTokenStorage } from '@/core/session';
import type { RecentChatItem } from './types';

type Fields = Record<string, unknown>;
/** Larger than the result, because an administrator's list contains the chats of all members. */
const PAGE_SIZE = 50;

/** Parses a chat, some of whose fields can have different names. Returns null without an id. */
function toRecentChatItem(chat: Fields): RecentChatItem | null {
  const { id } = chat;
  if (typeof id !== 'number' && (typeof id !== 'string' || !id)) return null;
  const name = chat['name'] ?? chat['title'];
  const updatedAt = chat['updated_at'] ?? chat['updatedAt'] ?? chat['created_at'] ?? chat['createdAt'];
  const counts = [chat['file_count'], chat['fileCount'], chat['report_count']];
  return {
    id,
    name: (typeof name === 'string' && name.trim()) || '未命名对话',
    updatedAt: (updatedAt as string | undefined) ?? null,
    fileCount: counts.find((count) => typeof count === 'number') ?? null,
  };
}

const RECENT_CHAT_COUNT = 5;
/** Returns the user's own chats, newest first. Files cannot be referenced in chats of others. */
export async function getRecentChats(count = RECENT_CHAT_COUNT): Promise<ApiResult<RecentChatItem[]>> {
  const me = await getGlobalAuthTokenStorage().getUserId();
  const response = readList(
    await apiCall<{ data?: Fields[] } | Fields[]>('/chats', {}, { page: 1, pageSize: PAGE_SIZE }),
    (body) => ({ items: Array.isArray(body) ? body : body.data }),
  );
  return readBody(response, ({ items }) =>
    items
      .filter((chat) => !belongsToAnother(chat, me))
      .flatMap((chat) => toRecentChatItem(chat) ?? [])
      .slice(0, Math.max(0, count)),
  );
}
