import { readMessages } from '@/conversation/messages/read-message';
import type { ChatMessage } from '@/conversation/types';
import {
  apiCall,
  jsonRequest,
  publicCall,
  readAllPages,
  readBody,
  readList,
  wholeList,
  type ApiResult,
  type PagedRead,
  type Query,
} from '@/core/http';
import { missingAsDeleted, resolveOutcome } from '@/core/http/lost-response';
import { listOf, number, record, text, withDefaults } from '@/core/http/read-record';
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

const LINKS_A_PAGE = 20;

/** Shared things are for everybody. */
const readShared = <Data>(path: string, query: Query): Promise<ApiResult<Data>> =>
  publicCall<Data>(path, {}, query);

/** The newest link to a chat, with what stands behind it. */
async function readNewestShare(chatId: number): Promise<ApiResult<SharedChat | null>> {
  const links = await getSharingGroups();
  if (links.error !== undefined) return links;
  const newest = links.data.find(({ meta }) => meta.chat_id === chatId);
  return newest ? getSharingByHash(newest.meta.hash) : { data: null, status: links.status };
}

/** Nobody shall have a public link that he does not know of: one that was made although the answer was lost is handed over. */
export const createMessageSharing = async (
  name: string,
  message_ids: readonly (number | string)[],
  chat_id: number,
): Promise<ApiResult<{ group: SharingGroup }>> =>
  resolveOutcome<{ group: SharingGroup }, SharedChat | null>(
    readBody(
      await apiCall<{ group?: SharingGroup }>(
        '/sharing/messages',
        jsonRequest('POST', { name, message_ids, chat_id }),
      ),
      ({ group }) => (group?.meta?.hash ? { group } : undefined),
    ),
    () => readNewestShare(chat_id),
    (shared) => {
      const ids = new Set(shared?.messages.map(({ id }) => String(id)));
      const isIt = ids.size === message_ids.length && message_ids.every((id) => ids.has(String(id)));
      return shared && isIt ? { group: shared.group } : undefined;
    },
  );

/** One without a hash leads nowhere, but can be deleted. */
const readGroups = listOf(
  record<SharingGroup>(
    {
      id: number,
      name: text,
      created_at: text,
      meta: withDefaults(record<SharingGroup['meta']>({ hash: text, chat_id: number }), { hash: '' }),
    },
    'id',
    'meta',
  ),
);
/** The links that the user has made, the newest first. */
export const getSharingGroups = async (): Promise<ApiResult<SharingGroup[]>> =>
  wholeList(
    await readAllPages(
      (page) =>
        apiCall<{ groups?: unknown; total?: number }>(
          '/sharing/batch',
          {},
          { page, page_size: LINKS_A_PAGE },
        ),
      // Whoever has made none may get no list either.
      ({ groups, total }) => ({
        items: readGroups(groups ?? (total === 0 ? [] : null)),
        total,
        size: LINKS_A_PAGE,
      }),
    ),
  );

export const deleteSharingGroup = async (id: number): Promise<ApiResult> =>
  missingAsDeleted(await apiCall(`/sharing/${id}`, { method: 'DELETE' }));

/** The messages behind a link. Status 404 says that no link reads so. */
export async function getSharingByHash(hash: string): Promise<ApiResult<SharedChat>> {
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

const SHARING_PROSPECT_PAGE_SIZE = 200;

/** The companies that a shared chat found. */
export const fetchAllSharingProspectCompanies = (hash: string): Promise<PagedRead<ProspectCompany>> =>
  readAllPages(
    (page) =>
      readShared<{ data?: unknown; total?: number }>('/sharing/prospect-companies', {
        hash,
        page,
        page_size: SHARING_PROSPECT_PAGE_SIZE,
      }),
    ({ data, total }) => ({
      items: readCompanies(data),
      // Without a total, a page that is not full is the last one.
      total: total ?? (Array.isArray(data) && data.length === SHARING_PROSPECT_PAGE_SIZE ? Infinity : 1),
      size: SHARING_PROSPECT_PAGE_SIZE,
    }),
  );

/** One of them as it is now. */
export const getSharingProspectCompanyDetail = async (
  hash: string,
  id: number,
): Promise<ApiResult<ProspectCompany>> =>
  readBody(await readShared<{ data?: unknown }>(`/sharing/prospect/companies/${id}`, { hash }), ({ data }) =>
    readCompany(data),
  );

export interface SharedFile {
  /** "report", "tendata" for customs records, or another kind. */
  meta: { type?: string; file_name?: string };
  /** The text of the file. */
  content?: string;
  tendata?: object | null;
}

/** A file that a shared message shows. Its key is a path, whose slashes stay. */
export const getSharingFileByKey = async (key: string): Promise<ApiResult<SharedFile>> =>
  readBody(
    await readShared<Partial<SharedFile>>(
      `/sharing/file/${key.split('/').map(encodeURIComponent).join('/')}`,
      {},
    ),
    ({ meta, ...file }) => (meta ? { meta, ...file } : undefined),
    '加载文件失败',
  );
