import { isRecord } from '@/platform/is-record';
import { apiCall, readBody, type ApiRequest, type ApiResult, type Query } from '@/core/http';

interface Envelope {
  data?: unknown;
}

/** The result of a request that was not sent or got no response. `error` is shown to the user. */
export const localFailure = (error: string) => ({ error, status: 0 });

/** `apiCall` reports a missing response as status 500 without data. */
const withNetworkError = <Body>(response: ApiResult<Body>): ApiResult<Body> =>
  response.status === 500 && response.data === undefined ? localFailure('网络错误，请稍后重试') : response;

/** Reads from the prospect endpoints. */
export const request = async <Body = Envelope>(
  path: string,
  init?: ApiRequest,
  query?: Query,
): Promise<ApiResult<Body>> => withNetworkError(await apiCall<Body>(`/prospect${path}`, init, query));

/** Not shown to users: screens use their own fallback text. */
const UNREADABLE = 'Invalid response';

/** Reads `data` of a response; the result is an error if `read` finds it invalid. */
export const readData = <Data>(
  response: ApiResult<Envelope>,
  read: (data: unknown) => Data | null | undefined,
  invalidText = UNREADABLE,
): ApiResult<Data> => readBody(response, ({ data }) => read(data), invalidText);

/** For `sendChange`: reads `data` of the response. */
export const parsed = <Data>(
  read: (data: unknown) => Data | null | undefined,
  invalidText?: string,
): { parse: (response: ApiResult<Envelope>) => ApiResult<Data> } => ({
  parse: (response) => readData(withNetworkError(response), read, invalidText),
});

/** Accepts a record if `isValid` finds the required fields. */
export const recordIf =
  <Data extends object>(isValid: (data: Record<string, unknown>) => boolean) =>
  (data: unknown): Data | null =>
    isRecord(data) && isValid(data) ? (data as Data) : null;
