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
 * Reads `data` from a response of the agent and outreach endpoints. `find` validates it and may use other fields of the
 * body; by default any value is valid. `missing` is the error shown for an invalid body.
 */
export const readData = <Data>(
  response: ApiResult,
  missing?: string,
  find: (data: Data, body: Record<string, unknown>) => Data | undefined = (data) => data || undefined,
): ApiResult<Data> =>
  readBody(
    withReason(response) as ApiResult<{ data?: Data | null }>,
    (body) => (body.data === undefined || body.data === null ? undefined : find(body.data, { ...body })),
    missing,
  );
