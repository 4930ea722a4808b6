import { readMessages } from '@/conversation/messages/read-message';
import type { ChatMessage } from '@/conversation/types';
import {
  apiCall,
  jsonRequest,
  readAllPages,
  readBody,
  readList,
  type ApiResult,
  type PagedRead,
  type Query,
} from '@/core/http';
import type { ProspectCompany } from '@/prospects/data/company';
import { readCompanies, readCompany } from '@/prospects/data/read-company';

/** Messages of a chat that everybody with the link can read. */
export interface SharingGroup {
  id: number;
  name: string;
  created_at: string;
  meta: { hash: string; chat_id: number };
}
export interface SharedChat {
  group: SharingGroup;
  /** Oldest first. */
  messages: ChatMessage[];
}

/** Shared things are for everybody: no session is needed, and none is lost. */
const readShared = <Data>(path: string, query: Query): Promise<ApiResult<Data>> =>
  apiCall<Data>(path, {}, query, 'web', false, null, true);

export const createMessageSharing = async (
  name: string,
  message_ids: readonly (number | string)[],
  chat_id: number,
): Promise<ApiResult<{ group: SharingGroup }>> =>
  readBody(
    await apiCall<{ group?: SharingGroup }>(
      '/sharing/messages',
      jsonRequest('POST', { name, message_ids, chat_id }),
    ),
    ({ group }) => (group?.meta?.hash ? { group } : undefined),
  );

/** The messages behind a link. Status 404 says that no link reads so. */
export async function readSharedChat(hash: string): Promise<ApiResult<SharedChat>> {
  const messages: ChatMessage[] = [];
  for (let page = 1; ; page += 1) {
    const answer = readList(
      await readShared<{
        group?: SharingGroup;
        messages?: { data?: object[]; has_more?: boolean };
      }>('/sharing', { hash, page, page_size: 20 }),
      ({ group, messages: found }) => ({ items: found?.data, group, hasMore: found?.has_more }),
    );
    if (answer.error !== undefined) return answer;
    const { items, group, hasMore } = answer.data;
    if (!group) return { error: '无效的分享链接', status: 404 };
    const next = readMessages(items);
    messages.push(...next);
    if (!hasMore || !next.length) return { data: { group, messages }, status: answer.status };
  }
}

const COMPANIES_A_PAGE = 200;

/** The companies that a shared chat found. */
export const readSharedCompanies = (hash: string): Promise<PagedRead<ProspectCompany>> =>
  readAllPages(
    (page) =>
      readShared<{ data?: unknown; total?: number }>('/sharing/prospect-companies', {
        hash,
        page,
        page_size: COMPANIES_A_PAGE,
      }),
    ({ data, total }) => ({
      items: readCompanies(data),
      // Without a total, a page that is not full is the last one.
      total: total ?? (Array.isArray(data) && data.length === COMPANIES_A_PAGE ? Infinity : 1),
      size: COMPANIES_A_PAGE,
    }),
  );

/** One of them as it is now. */
export const readSharedCompany = async (hash: string, id: number): Promise<ApiResult<ProspectCompany>> =>
  readBody(await readShared<{ data?: unknown }>(`/sharing/prospect/companies/${id}`, { hash }), ({ data }) =>
    readCompany(data),
  );
