export interface GoodResult<Data = unknown> {
  data: Data;
  error?: undefined;
  status: number;
}
export interface FailedResult {
  /** The body of the error response. */
  data?: unknown;
  error: string;
  /** The service's error code, if it is a number. */
  errorCode?: number | undefined;
  status: number;
}
/**
 * The result of every call to the service. Errors are values, not exceptions; only a failed result has
 * `error`.
 */
export type ApiResult<Data = unknown> = GoodResult<Data> | FailedResult;

/** Carries a failed result through the few functions that throw. */
export class ApiFailure extends Error {
  readonly status: number;
  readonly data: unknown;

  constructor(result: FailedResult) {
    super(result.error);
    this.status = result.status;
    this.data = result.data;
  }
}

/** The error of a response that gives no reason. */
export const REFUSED = '请求失败';

/** Replaces the error with `text` if the service gives no reason. */
export const withFallbackError = <Data>(response: ApiResult<Data>, text: string): ApiResult<Data> =>
  response.error === REFUSED ? { ...response, error: text } : response;

/** Whether a body reports an error. The service sends some errors with status 200. */
export function isRefusal(body: unknown): boolean {
  const { success, error, data } = (body ?? {}) as { success?: unknown; error?: unknown; data?: unknown };
  return success === false || (data === null && typeof error === 'string' && error !== '');
}

interface Reason {
  code?: unknown;
  description?: unknown;
  message?: unknown;
}

interface ErrorBody {
  code?: unknown;
  /** Sent by some endpoints instead of `code`. */
  error_code?: unknown;
  error?: string | Reason | null;
}

/** Reads an error response. Its reason is a text or a record, see `Reason`. */
export function refusal(body: unknown, status: number): FailedResult {
  const { code, error_code, error } = (body ?? {}) as ErrorBody;
  const reason = typeof error === 'string' ? { description: error } : error;
  const text = reason?.description || reason?.message;
  const errorCode = code ?? error_code ?? reason?.code;
  return {
    data: body,
    error: typeof text === 'string' && text ? text : REFUSED,
    status,
    ...(typeof errorCode === 'number' ? { errorCode } : {}),
  };
}
