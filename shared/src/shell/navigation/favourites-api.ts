/*
 * Calls the service for favourite groups and favourite messages, and fills gaps in a page of
 * groups before callers see it.
 */
import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import type { FavoriteGroup } from './types';

export interface FavoriteGroupPage {
  groups: FavoriteGroup[];
  total: number;
  page: number;
  page_size: number;
}

export async function getGroups(page = 1, page_size = 20): Promise<ApiResult<FavoriteGroupPage>> {
  const { data, ...answer } = await apiCall<Partial<FavoriteGroupPage>>(
    '/favorite/group',
    {},
    { page, page_size },
  );
  // Without groups the result has no data at all. Otherwise an absent total becomes 0 and absent
  // page fields take the requested values, while fields the service sent win because they are
  // spread later.
  return {
    ...answer,
    ...(data?.groups ? { data: { total: 0, page, page_size, ...data, groups: data.groups } } : {}),
  };
}

export const deleteGroup = (id: number): Promise<ApiResult> =>
  apiCall('/favorite/group', jsonRequest('DELETE', { id }));

export const createMessageFavorites = (
  message_ids: readonly (number | string)[],
  name: string,
  chat_id: number,
): Promise<ApiResult> => apiCall('/favorite/messages', jsonRequest('POST', { message_ids, name, chat_id }));
