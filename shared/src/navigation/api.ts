import {
  apiCall,
  getUserInfo,
  jsonRequest,
  readAllPages,
  readBody,
  readList,
  type ApiResult,
  type PagedRead,
  type PagedReading,
} from '@/core/http';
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

const CHATS_A_PAGE = 50;
const FILES_A_PAGE = 20;
const GROUPS_A_PAGE = 100;

const sizedPage = <Item>({ data, total, pageSize }: ListPage<Item>) => ({
  items: data,
  total,
  size: pageSize,
});

export const listChats = (reading?: PagedReading<ChatConversation>): Promise<PagedRead<ChatConversation>> =>
  readAllPages(
    (page) => apiCall<ListPage<ChatConversation>>('/chats', {}, { page, pageSize: CHATS_A_PAGE }),
    sizedPage,
    reading,
  );
export const readChat = async (id: number): Promise<ApiResult<ChatConversation>> =>
  readBody(await apiCall<{ data?: ChatConversation }>(chatPath(id)), ({ data }) => data);
export const renameChat = (id: number, name: string): Promise<ApiResult> =>
  apiCall(chatPath(id), jsonRequest('PATCH', { name }));
export const deleteChat = (id: number): Promise<ApiResult> => apiCall(chatPath(id), { method: 'DELETE' });

export const listFiles = (
  favorite_only: boolean,
  reading?: PagedReading<UserFile>,
): Promise<PagedRead<UserFile>> =>
  readAllPages(
    (page) => apiCall<ListPage<UserFile>>('/files', {}, { page, pageSize: FILES_A_PAGE, favorite_only }),
    sizedPage,
    reading,
  );
export const deleteFile = (id: number): Promise<ApiResult> =>
  apiCall(`/files/${encodeURIComponent(id)}`, { method: 'DELETE' });

export const listGroups = (reading?: PagedReading<FavoriteGroup>): Promise<PagedRead<FavoriteGroup>> =>
  readAllPages(
    (page) =>
      apiCall<{ groups?: FavoriteGroup[]; total?: number; page_size?: number }>(
        '/favorite/group',
        {},
        { page, page_size: GROUPS_A_PAGE },
      ),
    ({ groups, total, page_size = GROUPS_A_PAGE }) => ({ items: groups, total, size: page_size }),
    reading,
  );
export const deleteGroup = (id: number): Promise<ApiResult> =>
  apiCall('/favorite/group', jsonRequest('DELETE', { id }));
export const createMessageFavorites = (
  message_ids: readonly (number | string)[],
  name: string,
  chat_id: number,
): Promise<ApiResult> => apiCall('/favorite/messages', jsonRequest('POST', { message_ids, name, chat_id }));

export const getUser = (id: string) => getUserInfo<UserInfo>(id);

/** The newest notice; null when there is none. */
export const getLatestNotification = async (): Promise<
  ApiResult<{ notification: LatestNotification | null }>
> =>
  readBody(
    await apiCall<{ notification?: LatestNotification | null }>('/notification'),
    ({ notification = null }) => ({ notification }),
  );
export const markNotificationRead = (id: number): Promise<ApiResult> =>
  apiCall(`/notification/${encodeURIComponent(id)}/read`, { method: 'POST' });

export const listVersions = async (
  platform: 'Desktop' | 'IOS' | 'Android',
): Promise<ApiResult<{ items: AppVersionItem[] }>> =>
  readList(
    await apiCall<{ data?: { items?: AppVersionItem[] } }>('/app-version', {}, { platform }),
    ({ data }) => ({ items: data?.items }),
  );
