import { apiCall } from '@/core/http';
import type { LibraryResult, RecentChatItem } from './types';

type Fields = Record<string, unknown>;
const MOST = 50;

function toRecentChatItem(chat: Fields): RecentChatItem | null {
  const { id } = chat;
  if (typeof id !== 'number' && (typeof id !== 'string' || !id)) return null;
  const name = chat['name'] ?? chat['title'];
  const times = ['updated_at', 'updatedAt', 'created_at', 'createdAt'].map((key) => chat[key]);
  const counts = ['file_count', 'fileCount', 'report_count'].map((key) => chat[key]);
  return {
    id,
    name: (typeof name === 'string' && name.trim()) || '未命名对话',
    updatedAt: (times.find((time) => time !== undefined && time !== null) as string | undefined) ?? null,
    fileCount: counts.find((count) => typeof count === 'number') ?? null,
  };
}

/** The chats that files can be referenced into, newest first as the service lists them. */
export async function getRecentChats(count = 5): Promise<LibraryResult & { items: RecentChatItem[] }> {
  const pageSize = Math.min(MOST, Math.max(1, count));
  const { data: body, status, error } = await apiCall('/chats', {}, { page: 1, pageSize });
  if (status !== 200 || !body) return { success: false, items: [], status, error };
  const listed = (body as { data?: unknown }).data;
  const chats = (Array.isArray(listed) ? listed : Array.isArray(body) ? body : []) as (Fields | null)[];
  const items = chats.flatMap((chat) => (chat && toRecentChatItem(chat)) ?? []);
  return { success: true, items: items.slice(0, Math.max(0, count)), status };
}
