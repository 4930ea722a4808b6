import {
  apiCall,
  getUserInfo,
  readAllPages,
  readBody,
  readList,
  sendChange,
  wholeList,
  type ApiResult,
  type PagedRead,
  type PagedReadOptions,
} from '@/core/http';
import type { Reader } from '@/core/http/read-record';
import {
  readChatRecord,
  readChats,
  readFavoriteGroups,
  readFiles,
  readNotification,
  readUser,
  readVersions,
} from './read-records';
import type {
  AppVersionItem,
  ChatConversation,
  FavoriteGroup,
  LatestNotification,
  UserFile,
  UserInfo,
} from './types';

interface ListPage {
  data?: unknown;
  total?: number;
  pageSize?: number | null;
}
const chatPath = (id: number): string => `/chats/${encodeURIComponent(id)}`;

const CHATS_A_PAGE = 50;
const FILES_A_PAGE = 20;
const GROUPS_A_PAGE = 100;

const sizedPage =
  <Item>(read: Reader<Item[]>, requestedSize: number) =>
  ({ data, total, pageSize }: ListPage) => ({ items: read(data), total, size: pageSize ?? requestedSize });

export const listChats = (
  readOptions?: PagedReadOptions<ChatConversation>,
): Promise<PagedRead<ChatConversation>> =>
  readAllPages(
    (page, options) => apiCall<ListPage>('/chats', options, { page, pageSize: CHATS_A_PAGE }),
    sizedPage(readChats, CHATS_A_PAGE),
    readOptions,
  );
export const readChat = async (id: number): Promise<ApiResult<ChatConversation>> =>
  readBody(await apiCall<{ data?: unknown }>(chatPath(id)), ({ data }) => readChatRecord(data));
export const renameChat = (id: number, name: string): Promise<ApiResult> =>
  sendChange('PATCH', chatPath(id), { name }, 'repeatable');
export const pinChat = (id: number, is_pinned: boolean): Promise<ApiResult> =>
  sendChange('PUT', `${chatPath(id)}/pin`, { is_pinned }, 'repeatable');
export const deleteChat = (id: number): Promise<ApiResult> =>
  sendChange('DELETE', chatPath(id), null, 'repeatable');

export const listFiles = (
  favorite_only: boolean,
  readOptions?: PagedReadOptions<UserFile>,
): Promise<PagedRead<UserFile>> =>
  readAllPages(
    (page, options) => apiCall<ListPage>('/files', options, { page, pageSize: FILES_A_PAGE, favorite_only }),
    sizedPage(readFiles, FILES_A_PAGE),
    readOptions,
  );
export const deleteFile = (id: number): Promise<ApiResult> =>
  sendChange('DELETE', `/files/${encodeURIComponent(id)}`, null, 'repeatable');

export const getGroups = (readOptions?: PagedReadOptions<FavoriteGroup>): Promise<PagedRead<FavoriteGroup>> =>
  readAllPages(
    (page) =>
      apiCall<{ groups?: unknown; total?: number; page_size?: number | null }>(
        '/favorite/group',
        {},
        { page, page_size: GROUPS_A_PAGE },
      ),
    ({ groups, total, page_size }) => ({
      items: readFavoriteGroups(groups),
      total,
      size: page_size ?? GROUPS_A_PAGE,
    }),
    readOptions,
  );
export const deleteGroup = (id: number): Promise<ApiResult> =>
  sendChange('DELETE', '/favorite/group', { id }, 'repeatable');
/** Adds messages to the favourites, as a new group. */
export const createMessageFavorites = (
  message_ids: readonly (number | string)[],
  name: string,
  chat_id: number,
): Promise<ApiResult> =>
  sendChange(
    'POST',
    '/favorite/messages',
    { message_ids, name, chat_id },
    {
      isCostly: false,
      read: async () => wholeList(await getGroups()),
      // An older group may have the same messages.
      idsOf: (groups) => groups.map(({ id }) => id),
      find: (groups, isNew) => groups.find(({ id, meta }) => meta?.chat_id === chat_id && isNew(id)),
      // The list does not tell which messages a group has.
      idOf: ({ id }) => id,
    },
  );

export const getUser = async (id: string): Promise<ApiResult<UserInfo>> =>
  readBody(await getUserInfo(id), readUser);

/** Returns the latest notice, or null if there is none. */
export const getLatestNotification = async (): Promise<
  ApiResult<{ notification: LatestNotification | null }>
> =>
  readBody(await apiCall<{ notification?: unknown }>('/notification'), ({ notification }) => ({
    notification: readNotification(notification),
  }));
export const markNotificationAsRead = (id: number): Promise<ApiResult> =>
  sendChange('POST', `/notification/${encodeURIComponent(id)}/read`, null, 'bestEffort');

export const listVersions = async (
  platform: 'Desktop' | 'IOS' | 'Android',
): Promise<ApiResult<{ items: AppVersionItem[] }>> =>
  readList(await apiCall<{ data?: { items?: unknown } }>('/app-version', {}, { platform }), ({ data }) => ({
    items: readVersions(data?.items),
  }));
