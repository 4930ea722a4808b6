import type { ApiResult } from './api-result';

type Nothing = null | undefined;

/**
 * Takes out of an answer what was asked for. When the service sent something else, that is a failure like any other:
 * no screen ever meets it.
 */
export function readBody<Body, Data>(
  answer: ApiResult<Body>,
  find: (body: Body) => Data | Nothing,
): ApiResult<Data> {
  // The body of a refusal stays with it: it says more about the reason.
  if (answer.error !== undefined) return answer as ApiResult<never>;
  const { status } = answer;
  const data = find((answer.data ?? {}) as Body) ?? undefined;
  return data === undefined ? { error: '加载失败', status } : { data, status };
}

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
