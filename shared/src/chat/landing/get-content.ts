import { publicCall, type ApiResult } from '@/core/http';

/** Reads what the service's editors publish. It is for everybody: signed in or not, and a refusal ends no session. */
export async function getContent(
  path: string,
  refused: string,
  query?: Record<string, string>,
): Promise<ApiResult> {
  const answer = await publicCall<{ code?: number; message?: string; data?: unknown } | null>(
    path,
    {},
    query,
  );
  if (answer.error !== undefined) return answer;
  const { status } = answer;
  const { code, message, data } = answer.data ?? {};
  return code === 200 ? { data, status } : { error: message || refused, status };
}

/** The records of a list; whatever else stands in it is left out. */
export const recordsOf = <Item extends object>(data: unknown): Item[] =>
  Array.isArray(data) ? data.filter((item): item is Item => typeof item === 'object' && item !== null) : [];
