import { encodeText } from '@/platform/encode-text';
import { readMessages } from '@/conversation/messages/read-message';
import type { ChatMessage } from '@/conversation/types';
import {
  apiCall,
  readAllPages,
  readBody,
  readList,
  sendChange,
  wholeList,
  type ApiResult,
  type PagedRead,
  type Query,
} from '@/core/http';
import { listOf, number, record, text, withDefaults } from '@/core/http/read-record';
import type { ProspectCompany } from '@/prospects/data/company';
import { readCompanies, readCompany } from '@/prospects/data/read-company';

/** A public link to selected messages of a chat. */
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

/** Shared content is public and needs no session. */
const readShared = <Data>(path: string, query: Query): Promise<ApiResult<Data>> =>
  apiCall<Data>(path, { isPublic: true }, query);

/** Creates a link. No public link may exist without the user's knowledge. */
export const createMessageSharing = (
  name: string,
  message_ids: readonly (number | string)[],
  chat_id: number,
): Promise<ApiResult<{ group: SharingGroup }>> =>
  sendChange(
    'POST',
    '/sharing/messages',
    { name, message_ids, chat_id },
    {
      isCostly: false,
      read: getSharingGroups,
      // An older link may have the same messages.
      idsOf: (groups) => groups.map(({ id }) => id),
      find: (groups, isNew) => {
        const group = groups.find(({ id, meta }) => meta.chat_id === chat_id && meta.hash && isNew(id));
        return group && { group };
      },
      // The list does not tell which messages a link has.
      idOf: ({ group }) => group.id,
    },
    {
      parse: (response: ApiResult<{ group?: SharingGroup }>) =>
        readBody(response, ({ group }) => (group?.meta?.hash ? { group } : undefined)),
    },
  );

/** A link without a hash cannot be opened, but can be deleted. */
const readGroups = listOf(
  record<SharingGroup>(
    {
      id: number,
      name: text,
      created_at: text,
      meta: withDefaults(record<SharingGroup['meta']>({ hash: text, chat_id: number }), { hash: '' }),
    },
    { required: ['id', 'meta'] },
  ),
);
/** The user's links, newest first. */
export const getSharingGroups = async (): Promise<ApiResult<SharingGroup[]>> =>
  wholeList(
    await readAllPages(
      (page) =>
        apiCall<{ groups?: unknown; total?: number }>(
          '/sharing/batch',
          {},
          { page, page_size: LINKS_A_PAGE },
        ),
      // If there are no links, the service may omit the list.
      ({ groups, total }) => ({
        items: readGroups(groups ?? (total === 0 ? [] : null)),
        total,
        size: LINKS_A_PAGE,
      }),
    ),
  );

export const deleteSharingGroup = (id: number): Promise<ApiResult> =>
  sendChange('DELETE', `/sharing/${id}`, null, 'repeatable');

/** The messages of a link. Status 404 means that the link does not exist. */
export async function getSharingByHash(hash: string): Promise<ApiResult<SharedChat>> {
  const messages: ChatMessage[] = [];
  for (let page = 1; ; page += 1) {
    const response = readList(
      await readShared<{
        group?: SharingGroup;
        messages?: { data?: object[]; has_more?: boolean };
      }>('/sharing', { hash, page, page_size: 20 }),
      ({ group, messages: found }) => ({ items: found?.data, group, hasMore: found?.has_more }),
    );
    if (response.error !== undefined) return response;
    const { items, group, hasMore } = response.data;
    if (!group?.meta) return { error: '无效的分享链接', status: 404 };
    const next = readMessages(items);
    messages.push(...next);
    if (!hasMore || !next.length) return { data: { group, messages }, status: response.status };
  }
}

const SHARING_PROSPECT_PAGE_SIZE = 200;

/** The companies found in a shared chat. */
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
      // Without a total, reads on until a page is not full.
      total: total ?? (Array.isArray(data) && data.length === SHARING_PROSPECT_PAGE_SIZE ? Infinity : 1),
      size: SHARING_PROSPECT_PAGE_SIZE,
    }),
  );

/** The current data of one of these companies. */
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

/** A file in a shared message. The slashes in its key are part of the path. */
export const getSharingFileByKey = async (key: string): Promise<ApiResult<SharedFile>> =>
  readBody(
    await readShared<Partial<SharedFile>>(`/sharing/file/${key.split('/').map(encodeText).join('/')}`, {}),
    ({ meta, ...file }) => (meta ? { meta, ...file } : undefined),
    '加载文件失败',
  );
