import { isRecord } from '@/platform/is-record';
import { apiCall, readBody, type ApiRequest, type ApiResult, type Query } from '@/core/http';

interface Envelope {
  data?: unknown;
}

/** Fails a call that has nothing to send. */
export const notSent = (error: string) => ({ error, status: 0 });

/** Asks the service about prospects. Where no answer came, the failure says so in the user's language, with status 0. */
export async function request<Body = Envelope>(
  path: string,
  init?: ApiRequest,
  query?: Query,
): Promise<ApiResult<Body>> {
  const answer = await apiCall<Body>(`/prospect${path}`, init, query);
  const isUnanswered = answer.error !== undefined && answer.status === 500 && answer.data === undefined;
  return isUnanswered ? notSent('网络错误，请稍后重试') : answer;
}

/** Not for users: each screen then tells in its own words what has failed. */
const UNREADABLE = 'Invalid response';

/** What an answer holds under `data`, once `read` has found it to be what was asked for. */
export const dataOf = <Data>(
  answer: ApiResult<Envelope>,
  read: (data: unknown) => Data | null | undefined,
  missing = UNREADABLE,
): ApiResult<Data> => readBody(answer, ({ data }) => read(data), missing);

/** For answers of which one field must be there. */
export const holding =
  <Data extends object>(isWhole: (data: Record<string, unknown>) => boolean) =>
  (data: unknown): Data | null =>
    isRecord(data) && isWhole(data) ? (data as Data) : null;
