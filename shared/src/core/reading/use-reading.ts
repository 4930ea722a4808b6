import {
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { useAuthContext, useIsGuest } from '@/core/auth';
import type { ApiResult, FailedResult } from '@/core/http';
import { onFirstUse } from '@/platform/on-first-use';
import { onReturn } from '@/platform/on-return';
import { AccountQueryCacheContext } from './account-query-cache';
import type { ReadRequest, ReadObserver } from './engine';
import { toReadingState, type ReadingState } from './reading-state';

export type Reading<Data> = ReadingState<Data> & {
  /** A request is pending whose data is not here yet. With `keepPreviousData`, there may be other data meanwhile. */
  isLoading: boolean;
  /**
   * Reads again while the current data stays. The function's identity is stable. Returns the new data, or
   * undefined after a failure.
   */
  retry: () => Promise<Data | undefined>;
  /** Returns why `retry` has just failed, before the component renders again. */
  lastFailure: () => FailedResult | null;
  /** Updates the data after a write, in all components that read the same key. */
  change: (update: (data: Data) => Data) => void;
};

/** A reading with other data, such as a filtered list. Without data it has failed, or still loads. */
export const withData = <Data>(reading: Reading<Data>, data: Data | undefined): Reading<Data> => {
  const { failure, isLoading, retry, lastFailure, change } = reading;
  const state = toReadingState(data, failure, reading.state === 'signedOut');
  return { ...state, isLoading, retry, lastFailure, change };
};

export interface ReadingOptions {
  /** Data younger than this is not read again on mount. */
  freshForMs?: number;
  /** Keeps the previous key's data until the new key has its own: for searches and paged lists. */
  keepPreviousData?: boolean;
  /** Removes the data from the cache on unmount: for forms, which must not start with outdated values. */
  discardOnClose?: boolean;
  /** Also reads for guests. */
  forGuests?: boolean;
}

let engine: typeof import('./engine') | undefined;
const loadEngine = onFirstUse(async () => (engine = await import('./engine')));
const nothing = () => undefined;

/**
 * Reads data for a component. Components with the same key share the data; the key's parts must be plain
 * values. With the key `null` nothing is read. After a failure it reads again once the computer is online or
 * the user returns to the window: hotel networks, for example, block requests until the user has signed in to
 * them.
 */
export function useReading<Data>(
  key: readonly unknown[] | null,
  read: (signal: AbortSignal) => Promise<ApiResult<Data>>,
  {
    freshForMs = 0,
    keepPreviousData = false,
    discardOnClose = false,
    forGuests = false,
  }: ReadingOptions = {},
): Reading<Data> {
  const queryCache = useContext(AccountQueryCacheContext);
  const userId = useAuthContext((state) => state.authData?.userId ?? '');
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isSignedOut = useIsGuest() && !forGuests && key !== null;
  const isEnabled = key !== null && (isSignedIn || forGuests);
  const request: ReadRequest<Data> = {
    key: key && [userId, ...key],
    read,
    isEnabled,
    freshForMs,
    keepPreviousData,
    discardOnClose,
  };

  // The query library is not part of the first screen; the first reading loads it.
  const [observer, setObserver] = useState<ReadObserver<Data> | null>(() =>
    engine ? new engine.ReadObserver(queryCache, request) : null,
  );
  const [loadFailure, setLoadFailure] = useState<FailedResult | null>(null);
  const latest = useRef({ observer, request });
  useLayoutEffect(() => {
    latest.current = { observer, request };
  });
  useEffect(() => {
    if (!isEnabled || observer || loadFailure) return;
    loadEngine().then(
      ({ ReadObserver: Observer }) => setObserver(new Observer(queryCache, latest.current.request)),
      (reason: Error) => setLoadFailure({ error: reason.message, status: 500 }),
    );
  }, [isEnabled, observer, loadFailure, queryCache]);

  useSyncExternalStore(
    useCallback((listener) => observer?.subscribe(listener) ?? nothing, [observer]),
    observer?.snapshot ?? nothing,
  );
  useEffect(() => observer?.setRequest(request));
  const { data, isLoading, failure } = observer?.stateOf(request) ?? {
    data: undefined,
    isLoading: !loadFailure,
    failure: loadFailure,
  };
  const hasFailed = failure !== null;

  const retry = useCallback(async () => {
    setLoadFailure(null);
    const { observer: current, request: latestRequest } = latest.current;
    return latestRequest.isEnabled ? current?.refetch() : undefined;
  }, []);
  const lastFailure = useCallback(() => latest.current.observer?.snapshot().failure ?? null, []);
  const change = useCallback((update: (data: Data) => Data) => latest.current.observer?.change(update), []);
  // A layout effect, so that the user's return right after rendering is not missed.
  useLayoutEffect(() => {
    if (!hasFailed) return;
    const retryShared = () => {
      setLoadFailure(null);
      if (latest.current.request.isEnabled) latest.current.observer?.refetchShared();
    };
    return onReturn(retryShared);
  }, [hasFailed]);
  return {
    ...toReadingState(data, failure, isSignedOut),
    isLoading: key !== null && !isSignedOut && isLoading,
    retry,
    lastFailure,
    change,
  };
}
