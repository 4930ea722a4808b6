import { apiCall, type ApiResult } from '@/core/http';

/** Reads content published by editors. Public: works without a login, and a 401 does not end the session. */
export async function getContent(
  path: string,
  fallbackError: string,
  query?: Record<string, string>,
): Promise<ApiResult> {
  const response = await apiCall<{ code?: number; message?: string; data?: unknown } | null>(
    path,
    { isPublic: true },
    query,
  );
  if (response.error !== undefined) return response;
  const { status } = response;
  const { code, message, data } = response.data ?? {};
  return code === 200 ? { data, status } : { error: message || fallbackError, status };
}

/** Returns the objects of a list and skips other values. */
export const filterObjects = <Item extends object>(data: unknown): Item[] =>
  Array.isArray(data) ? data.filter((item): item is Item => typeof item === 'object' && item !== null) : [];
