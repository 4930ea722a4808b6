import { isRecord } from '@/platform/is-record';
import { apiCall, readBody, type ApiRequest, type ApiResult, type Query } from '@/core/http';

interface Envelope {
  data?: unknown;
}

/** The result of a request that was not sent or got no response. `error` is shown to the user. */
export const localFailure = (error: string) => ({ error, status: 0 });

/** Calls the prospect endpoints. If there is no response, `error` is a Chinese sentence and `status` is 0. */
export async function request<Body = Envelope>(
  path: string,
  init?: ApiRequest,
  query?: Query,
): Promise<ApiResult<Body>> {
  const response = await apiCall<Body>(`/prospect${path}`, init, query);
  const isUnanswered = response.error !== undefined && response.status === 500 && response.data === undefined;
  return isUnanswered ? localFailure('网络错误，请稍后重试') : response;
}

/** Not shown to users: screens use their own fallback text. */
const UNREADABLE = 'Invalid response';

/** Reads `data` of a response; the result is an error if `read` finds it invalid. */
export const readData = <Data>(
  response: ApiResult<Envelope>,
  read: (data: unknown) => Data | null | undefined,
  invalidText = UNREADABLE,
): ApiResult<Data> => readBody(response, ({ data }) => read(data), invalidText);

/** Accepts a record if `isValid` finds the required fields. */
export const recordIf =
  <Data extends object>(isValid: (data: Record<string, unknown>) => boolean) =>
  (data: unknown): Data | null =>
    isRecord(data) && isValid(data) ? (data as Data) : null;
