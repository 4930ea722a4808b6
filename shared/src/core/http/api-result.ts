/**
 * What every call to the service yields; a failure is a value, never an exception. `error` tells which of the two it is:
 * an answer without one has its data. The body of a refusal can say more, and lies in `data` too.
 */
export type ApiResult<Data = unknown> =
  | { data: Data; error?: undefined; status: number }
  | { data?: Data; error: string; status: number };

export type FailedResult = Extract<ApiResult, { error: string }>;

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

/** The text of an error body: `error` itself, or the message inside it. */
export function bodyError(body: unknown): string {
  const error = (body as { error?: unknown } | null)?.error;
  const text =
    typeof error === 'string' ? error : (error as { message?: unknown } | null | undefined)?.message;
  return typeof text === 'string' && text ? text : REFUSED;
}
