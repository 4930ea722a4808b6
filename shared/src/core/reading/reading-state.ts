import { useIsGuest } from '@/core/auth';
import type { FailedResult } from '@/core/http';

/**
 * Where a reading stands. `data` exists only in its own state, so that nobody can take a failure for an empty list:
 * show a reading with `Loaded`, or ask for its `state`.
 */
export type ReadingState<Data, Failure = FailedResult> =
  /** `failure` is set too, for code that checks nothing else. */
  | { state: 'signedOut'; failure: FailedResult }
  /** Also while the key is null. */
  | { state: 'loading'; failure: null }
  | { state: 'failed'; failure: Failure }
  /** The data stays while it is read again. `failure` is the error of the last attempt. */
  | { state: 'data'; data: Data; failure: Failure | null };

const SIGNED_OUT: FailedResult = { error: '登录状态已失效，请重新登录', status: 401 };

export function toReadingState<Data, Failure>(
  data: Data | undefined,
  failure: Failure | null,
  isSignedOut: boolean,
): ReadingState<Data, Failure> {
  // A retry could not help before the user has signed in.
  if (isSignedOut)
    return data === undefined
      ? { state: 'signedOut', failure: SIGNED_OUT }
      : { state: 'data', data, failure: null };
  if (data !== undefined) return { state: 'data', data, failure };
  return failure === null ? { state: 'loading', failure: null } : { state: 'failed', failure };
}

/** The data of a reading whose `failure` the caller shows too. */
export const loadedData = <Data>(reading: ReadingState<Data, unknown>): Data | undefined =>
  reading.state === 'data' ? reading.data : undefined;

/** The data of a reading without which the screen is complete: a decoration, or a newer version of what it shows. */
export const optionalData = loadedData;

/** Makes a reading of data that a store keeps, for `Loaded`. */
export function useStoredReading<Data, Result>(
  data: Data | null | undefined,
  failure: unknown,
  retry: () => Result,
): ReadingState<Data, unknown> & { retry: () => Result } {
  const isSignedOut = useIsGuest();
  return { ...toReadingState(data ?? undefined, failure || null, isSignedOut), retry };
}
