export interface GoodResult<Data = unknown> {
  data: Data;
  error?: undefined;
  status: number;
}
export interface FailedResult {
  /** What the service sent along with its refusal. */
  data?: unknown;
  error: string;
  /** The service's own number for the reason, where it names one. */
  errorCode?: number | undefined;
  status: number;
}
/** What every call to the service yields. A failure is a value, never an exception, and `error` tells it from an answer. */
export type ApiResult<Data = unknown> = GoodResult<Data> | FailedResult;

/** For the few operations that throw: carries the result, so that its kind can still be told. */
export class ApiFailure extends Error {
  readonly status: number;
  readonly data: unknown;

  constructor(result: ApiResult) {
    super(result.error);
    this.status = result.status;
    this.data = result.data;
  }
}

export const REFUSED = '请求失败';

/** Says what failed where the service gives no reason. */
export const withFallbackError = <Data>(answer: ApiResult<Data>, text: string): ApiResult<Data> =>
  answer.error === REFUSED ? { ...answer, error: text } : answer;

/** Some refusals come with a status that says all is well. */
export function isRefusal(body: unknown): boolean {
  const { success, error, data } = (body ?? {}) as { success?: unknown; error?: unknown; data?: unknown };
  return success === false || (data === null && typeof error === 'string' && error !== '');
}

interface Reason {
  code?: unknown;
  description?: unknown;
  message?: unknown;
}

/** What an answer that refuses means. Its reason is a text, or a record of code and description. */
export function refusal(body: unknown, status: number): FailedResult {
  const { code, error } = (body ?? {}) as { code?: unknown; error?: string | Reason | null };
  const reason = typeof error === 'string' ? { description: error } : error;
  const text = reason?.description || reason?.message;
  const errorCode = code ?? reason?.code;
  return {
    data: body,
    error: typeof text === 'string' && text ? text : REFUSED,
    status,
    ...(typeof errorCode === 'number' ? { errorCode } : {}),
  };
}
