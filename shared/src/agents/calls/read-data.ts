import { readBody, type ApiResult } from '@/core/http';
import { isRecord } from '@/platform/is-record';
import { trimmedText } from '@/platform/read-value';

/** Uses the service's reason as the error. Agent and outreach endpoints send it in `details` or `error.description`. */
export function withReason<Data>(response: ApiResult<Data>): ApiResult<Data> {
  if (response.error === undefined || !isRecord(response.data)) return response;
  const { details, error } = response.data;
  const reason = trimmedText(details) || trimmedText(isRecord(error) ? error['description'] : '');
  return reason ? { ...response, error: reason } : response;
}

/**
 * Reads `data` from a response of the agent and outreach endpoints. `find` validates it. If it is missing or `find` returns
 * nothing, the result is the error `missing`.
 */
export const readData = <Data>(
  response: ApiResult,
  missing?: string,
  find: (data: Data) => Data | null | undefined = (data) => data,
): ApiResult<Data> =>
  readBody(
    withReason(response) as ApiResult<{ data?: Data | null }>,
    ({ data }) => (data ? find(data) : undefined),
    missing,
  );
