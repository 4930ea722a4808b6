import type { ApiResult } from './api-result';

/** The request may have arrived although its answer did not. Calls about prospects say so with status 0. */
export const isAnswerLost = ({ error, status }: Pick<ApiResult, 'error' | 'status'>): boolean =>
  error !== undefined && (status >= 500 || status === 0);

/**
 * What came of making something. Where the answer was lost it is looked for among all there are now: made once more, it would
 * be there twice or be refused as taken.
 */
export async function madeOrFound<Data>(
  made: ApiResult<Data>,
  list: () => Promise<ApiResult<readonly Data[]>>,
  isMeant: (item: Data) => boolean,
): Promise<ApiResult<Data>> {
  if (!isAnswerLost(made)) return made;
  const now = await list();
  const found = now.error === undefined ? now.data.find(isMeant) : undefined;
  return found === undefined ? made : { data: found, status: 200 };
}
