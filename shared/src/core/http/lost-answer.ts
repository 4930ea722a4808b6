import type { ApiResult } from './api-result';

/** The request may have arrived although its answer did not. Calls about prospects say so with status 0. */
export const isAnswerLost = ({ error, status }: Pick<ApiResult, 'error' | 'status'>): boolean =>
  error !== undefined && (status >= 500 || status === 0);

/**
 * What came of a change. Where the answer was lost, `find` looks for it in how things stand now: made once more, it would be
 * there twice, be refused as taken or be paid for again.
 */
export async function outcomeOf<Data, Now>(
  answer: ApiResult<Data>,
  read: () => Promise<ApiResult<Now>>,
  find: (now: Now) => Data | undefined,
): Promise<ApiResult<Data>> {
  if (!isAnswerLost(answer)) return answer;
  const now = await read();
  const found = now.error === undefined ? find(now.data) : undefined;
  return found === undefined ? answer : { data: found, status: 200 };
}
