import { apiCall, jsonRequest, type ApiResult } from '@/core/http';
import type { FileLibraryFilters, FileLibraryPage, LibraryResult } from './types';

/** The service's answer to filters that it does not know. */
export const FILE_LIBRARY_INVALID_REQUEST = 52_150;

export function readFileLibraryErrorCode(body: unknown): number | undefined {
  const code = (body as { code?: unknown } | null | undefined)?.code;
  return typeof code === 'number' ? code : undefined;
}
const payloadOf = (body: unknown): unknown =>
  typeof body === 'object' && body !== null && 'data' in body ? body.data : body;
const resultOf = ({ status, error }: ApiResult, accepted: readonly number[]): LibraryResult => ({
  success: accepted.includes(status),
  status,
  error,
});

const unlessAll = (value: string | undefined) => (value && value !== 'all' ? value : undefined);

export async function getFileLibrary(
  filters: FileLibraryFilters = {},
): Promise<LibraryResult & { data?: FileLibraryPage | undefined; errorCode?: number | undefined }> {
  const { source, kind, kbKind, sort, q, offset, limit, domain, dir, status, ownerUserId } = filters;
  const query = {
    source: unlessAll(source),
    kind: unlessAll(kind),
    kbKind: unlessAll(kbKind),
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
  const answer = await apiCall('/files/library', {}, query);
  const result = resultOf(answer, [200]);
  return {
    ...result,
    data: result.success ? (payloadOf(answer.data) as FileLibraryPage | undefined) : undefined,
    errorCode: readFileLibraryErrorCode(answer.data),
  };
}

export async function setFileFavorite(fileId: number, on: boolean): Promise<LibraryResult> {
  const answer = on
    ? await apiCall('/favorite/files', jsonRequest('POST', { file_ids: [fileId] }))
    : await apiCall('/favorite/files', { method: 'DELETE' }, { file_id: fileId });
  return resultOf(answer, [200, 201]);
}
export async function setKbFavorite(path: string, on: boolean): Promise<LibraryResult> {
  return on
    ? resultOf(await apiCall('/favorite/kb', jsonRequest('POST', { paths: [path] })), [200, 201])
    : resultOf(await apiCall('/favorite/kb', { method: 'DELETE' }, { path }), [200]);
}

async function addFavorites(path: string, name: string, all: readonly unknown[]): Promise<LibraryResult> {
  if (!all.length) return { success: true, status: 200 };
  return resultOf(await apiCall(path, jsonRequest('POST', { [name]: [...new Set(all)] })), [200, 201]);
}
export const setFileFavorites = (fileIds: readonly number[]) =>
  addFavorites('/favorite/files', 'file_ids', fileIds);
export const setKbFavorites = (paths: readonly string[]) => addFavorites('/favorite/kb', 'paths', paths);

export async function deleteLibraryFile(
  fileId: number,
): Promise<LibraryResult & { errorCode?: number | undefined }> {
  const answer = await apiCall(`/files/${encodeURIComponent(fileId)}`, { method: 'DELETE' });
  return { ...resultOf(answer, [200]), errorCode: readFileLibraryErrorCode(answer.data) };
}
