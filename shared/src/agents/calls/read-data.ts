import { readBody, type ApiResult } from '@/core/http';
import { isRecord } from '@/platform/is-record';
import { trimmedText } from '@/platform/text-of';

/** Why agents and outreach refuse stands in `details`, or in a record under `error`. */
export function withReason<Data>(answer: ApiResult<Data>): ApiResult<Data> {
  if (answer.error === undefined || !isRecord(answer.data)) return answer;
  const { details, error } = answer.data;
  const reason = trimmedText(details) || trimmedText(isRecord(error) ? error['description'] : '');
  return reason ? { ...answer, error: reason } : answer;
}

/**
 * What agents and outreach answer stands under `data`. `find` checks it and may take more from beside it; by default
 * anything but nothing will do. `missing` tells the user that something else came.
 */
export const readData = <Data>(
  answer: ApiResult,
  missing?: string,
  find: (data: Data, body: Record<string, unknown>) => Data | undefined = (data) => data || undefined,
): ApiResult<Data> =>
  readBody(
    withReason(answer) as ApiResult<{ data?: Data | null }>,
    (body) => (body.data === undefined || body.data === null ? undefined : find(body.data, { ...body })),
    missing,
  );
