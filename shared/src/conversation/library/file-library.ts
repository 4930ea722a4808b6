import { apiCall, readList, sendChange, type ApiResult, type Query } from '@/core/http';
import {
  anyRecord,
  enumText,
  flag,
  idOrText,
  listOf,
  number,
  record,
  text,
  withDefaults,
} from '@/core/http/read-record';
import { saveReferenceLimit } from './file-reference';
import type { FileDirFacet, FileLibraryFilters, FileLibraryItem, FileLibraryReply } from './types';

/** The service's error code for unknown filters. */
export const FILE_LIBRARY_INVALID_REQUEST = 52_150;

/** "all" means no filter. */
const withoutAll = (value: string | undefined) => (value && value !== 'all' ? value : undefined);

const readFiles = listOf(
  withDefaults(
    record<FileLibraryItem>(
      {
        uid: text,
        name: (value) => text(value)?.trim() || null,
        mime: text,
        sizeBytes: number,
        updatedAt: text,
        source: enumText,
        status: text,
        location: text,
        chatName: text,
        chatId: idOrText,
        isFavorite: flag,
        kb: record<NonNullable<FileLibraryItem['kb']>>({ path: text, kind: text, domain: text }),
        file: record<NonNullable<FileLibraryItem['file']>>({
          fileId: number,
          key: text,
          type: text,
          tendataId: idOrText,
        }),
        capabilities: anyRecord,
      },
      { required: ['uid'] },
    ),
    { name: '未命名文件' },
  ),
);
const readWarnings = listOf(
  record<NonNullable<FileLibraryReply['warnings']>[number]>({ source: text, reason: text }),
);
const readFolders = listOf(
  record<FileDirFacet>({ path: text, name: text, count: number, kind: text }, { required: ['path', 'name'] }),
);

export async function getFileLibrary(filters: FileLibraryFilters = {}): Promise<ApiResult<FileLibraryReply>> {
  const { source, kind, kbKind, sort, q, offset, limit, domain, dir, status, ownerUserId } = filters;
  const query = {
    source: withoutAll(source),
    kind: withoutAll(kind),
    kbKind: withoutAll(kbKind),
    sort: sort || undefined,
    q: q?.trim() || undefined,
    offset,
    limit,
    domain: domain || undefined,
    dir: dir || undefined,
    status: status || undefined,
    ownerUserId: ownerUserId || undefined,
    favorite_only: filters.favoriteOnly || undefined,
  };
  return readList(
    await apiCall<FileLibraryReply & { data?: FileLibraryReply }>('/files/library', {}, query),
    (body) => {
      const page = body.data ?? body;
      // The composer checks this limit, and only this response contains it.
      saveReferenceLimit(page.limits);
      return {
        ...page,
        items: readFiles(page.items),
        // Null if the service has not counted them.
        counts: page.counts ?? {},
        warnings: readWarnings(page.warnings) ?? [],
        ...(page.facets ? { facets: { dirs: readFolders(page.facets.dirs) ?? [] } } : {}),
      };
    },
  );
}

async function addFavorites(path: string, field: string, items: readonly unknown[]): Promise<ApiResult> {
  if (!items.length) return { data: undefined, status: 200 };
  return sendChange('POST', path, { [field]: [...new Set(items)] }, 'repeatable');
}
const removeFavorite = (path: string, query: Query): Promise<ApiResult> =>
  sendChange('DELETE', path, null, 'repeatable', { query });

/** Adds several files to the favourites. */
export const setFileFavorites = (fileIds: readonly number[]) =>
  addFavorites('/favorite/files', 'file_ids', fileIds);
export const setKbFavorites = (paths: readonly string[]) => addFavorites('/favorite/kb', 'paths', paths);

export const setFileFavorite = (fileId: number, on: boolean): Promise<ApiResult> =>
  on ? setFileFavorites([fileId]) : removeFavorite('/favorite/files', { file_id: fileId });
export const setKbFavorite = (path: string, on: boolean): Promise<ApiResult> =>
  on ? setKbFavorites([path]) : removeFavorite('/favorite/kb', { path });

export const deleteLibraryFile = (fileId: number): Promise<ApiResult> =>
  sendChange('DELETE', `/files/${encodeURIComponent(fileId)}`, null, 'repeatable');
