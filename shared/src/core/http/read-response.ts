import type { ApiResult } from './api-result';

type Nothing = null | undefined;

/**
 * Takes out of an answer what was asked for. When the service sent something else, that is a failure like any other:
 * no screen ever meets it. `missing` says so to the user.
 */
export function readBody<Body, Data>(
  answer: ApiResult<Body>,
  find: (body: Body) => Data | Nothing,
  missing = '加载失败',
): ApiResult<Data> {
  if (answer.error !== undefined) return answer;
  const { status } = answer;
  const data = find((answer.data ?? {}) as Body) ?? undefined;
  return data === undefined ? { error: missing, status } : { data, status };
}

/** For `readBody`, where the body itself is what was asked for. */
export const wholeBody = <Body extends object>(body: Body): Body | undefined =>
  Object.keys(body).length ? body : undefined;

/** Reads a list of records, and what came beside it. Where no list is, there is no empty one either. */
export const readList = <Body, Item, More extends object>(
  answer: ApiResult<Body>,
  find: (body: Body) => More & { items: readonly Item[] | Nothing },
): ApiResult<More & { items: Item[] }> =>
  readBody(answer, (body) => {
    const found = find(body);
    if (!Array.isArray(found.items)) return undefined;
    return { ...found, items: found.items.filter((item) => typeof item === 'object' && item !== null) };
  });
