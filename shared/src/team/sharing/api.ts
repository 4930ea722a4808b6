import { readMessages } from '@/conversation/messages/read-message';
import type { ChatMessage } from '@/conversation/types';
import { apiCall, jsonRequest, readAllPages, type ApiResult, type Query } from '@/core/http';
import type { ProspectCompany } from '@/prospects/company';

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

export const createMessageSharing = (
  name: string,
  message_ids: readonly (number | string)[],
  chat_id: number,
): Promise<ApiResult<{ group?: SharingGroup }>> =>
  apiCall('/sharing/messages', jsonRequest('POST', { name, message_ids, chat_id }));

/** The messages behind a link; null when no link reads so, "failed" when the service could not say. */
export async function readSharedChat(hash: string): Promise<SharedChat | null | 'failed'> {
  const messages: ChatMessage[] = [];
  for (let page = 1; ; page += 1) {
    const { data, error, status } = await readShared<{
      group?: SharingGroup;
      messages?: { data?: unknown[]; has_more?: boolean };
    }>('/sharing', { hash, page, page_size: 20 });
    if (error !== undefined) return status === 404 ? null : 'failed';
    if (!data?.group) return null;
    const next = readMessages(data.messages?.data ?? []);
    messages.push(...next);
    if (!data.messages?.has_more || !next.length) return { group: data.group, messages };
  }
}

const COMPANIES_A_PAGE = 200;

/** The companies that a shared chat found; none when they cannot be read: the chat is worth reading without. */
export async function readSharedCompanies(hash: string): Promise<ProspectCompany[]> {
  const { items, failure } = await readAllPages(
    (page) =>
      readShared<{ data?: ProspectCompany[]; total?: number }>('/sharing/prospect-companies', {
        hash,
        page,
        page_size: COMPANIES_A_PAGE,
      }),
    ({ data = [], total }) => ({
      items: data,
      // Without a total, a page that is not full is the last one.
      total: total ?? (data.length < COMPANIES_A_PAGE ? 1 : Infinity),
      size: COMPANIES_A_PAGE,
    }),
  );
  return failure ? [] : items;
}
