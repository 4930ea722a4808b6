import { apiCall, getUserInfo, jsonRequest, type ApiResult } from '@/core/http';
import type {
  AppVersionItem,
  ChatConversation,
  FavoriteGroup,
  LatestNotification,
  UserFile,
  UserInfo,
} from './types';

export { pinChat } from '@/core/http';

interface ListPage<Item> {
  data?: Item[];
  total?: number;
  pageSize?: number;
}
const chatPath = (id: number): string => `/chats/${encodeURIComponent(id)}`;

export const listChats = (page: number, pageSize: number) =>
  apiCall<ListPage<ChatConversation>>('/chats', {}, { page, pageSize });
export const renameChat = (id: number, name: string): Promise<ApiResult> =>
  apiCall(chatPath(id), jsonRequest('PATCH', { name }));
export const deleteChat = (id: number): Promise<ApiResult> => apiCall(chatPath(id), { method: 'DELETE' });

export const listFiles = (query: { page: number; pageSize: number; favorite_only: boolean }) =>
  apiCall<ListPage<UserFile>>('/files', {}, query);
export const deleteFile = (id: number): Promise<ApiResult> =>
  apiCall(`/files/${encodeURIComponent(id)}`, { method: 'DELETE' });

export interface FavoriteGroupPage {
  groups: FavoriteGroup[];
  total: number;
  page: number;
  page_size: number;
}

export async function getGroups(page = 1, page_size = 20): Promise<ApiResult<FavoriteGroupPage>> {
  const answer = await apiCall<Partial<FavoriteGroupPage>>('/favorite/group', {}, { page, page_size });
  const { error, status, data } = answer;
  if (error !== undefined) return { error, status };
  if (!data?.groups) return { error: '加载失败', status };
  return { data: { total: 0, page, page_size, ...data, groups: data.groups }, status };
}
export const deleteGroup = (id: number): Promise<ApiResult> =>
  apiCall('/favorite/group', jsonRequest('DELETE', { id }));
export const createMessageFavorites = (
  message_ids: readonly (number | string)[],
  name: string,
  chat_id: number,
): Promise<ApiResult> => apiCall('/favorite/messages', jsonRequest('POST', { message_ids, name, chat_id }));

export const getUser = (id: string) => getUserInfo<UserInfo>(id);

export const getLatestNotification = () =>
  apiCall<{ notification?: LatestNotification | null }>('/notification');
export const markNotificationRead = (id: number): Promise<ApiResult> =>
  apiCall(`/notification/${encodeURIComponent(id)}/read`, { method: 'POST' });

export const listDesktopVersions = () =>
  apiCall<{ data?: { items?: AppVersionItem[] } }>('/app-version', {}, { platform: 'Desktop' });
