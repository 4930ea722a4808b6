import type { ApiResult } from './api-result';

type Missing = null | undefined;

/**
 * Extracts the requested data from a response. If it is missing, the result is an error with the text
 * `missing`, so that no screen has to handle unexpected data.
 */
export function readBody<Body, Data>(
  response: ApiResult<Body>,
  find: (body: Body) => Data | Missing,
  missing = '加载失败',
): ApiResult<Data> {
  if (response.error !== undefined) return response;
  const { status } = response;
  const data = find((response.data ?? {}) as Body) ?? undefined;
  return data === undefined ? { error: missing, status } : { data, status };
}

/** For `readBody`, if the body itself is the requested data. */
export const wholeBody = <Body extends object>(body: Body): Body | undefined =>
  Object.keys(body).length ? body : undefined;

/** Reads a list of records and the fields beside it. A missing list is an error, not an empty list. */
export const readList = <Body, Item, More extends object>(
  response: ApiResult<Body>,
  find: (body: Body) => More & { items: readonly Item[] | Missing },
): ApiResult<More & { items: Item[] }> =>
  readBody(response, (body) => {
    // `{}` is a failed answer, even if `find` takes a missing list for an empty one.
    if (!Array.isArray(body) && !wholeBody(body as object)) return undefined;
    const found = find(body);
    if (!Array.isArray(found.items)) return undefined;
    return { ...found, items: found.items.filter((item) => typeof item === 'object' && item !== null) };
  });
