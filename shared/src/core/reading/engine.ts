import {
  notifyManager,
  QueryClient,
  QueryObserver,
  type QueryObserverOptions,
  type QueryObserverResult,
} from '@tanstack/query-core';
import type { ApiFailure, ApiResult, FailedResult, GoodResult } from '@/core/http';
import type { AccountQueryCache } from './account-query-cache';

/** The current request of a component. */
export interface ReadRequest<Data> {
  key: readonly unknown[] | null;
  read: (signal: AbortSignal) => Promise<ApiResult<Data>>;
  isEnabled: boolean;
  freshForMs: number;
  keepPreviousData: boolean;
  discardOnClose: boolean;
}

/** How long data stays cached after its last component unmounted. */
const CACHE_TIME_MS = 5 * 60_000;

/** Carries a failed response through the query library. */
class ReadError extends Error {
  constructor(readonly response: FailedResult) {
    super(response.error);
  }
}

async function fetchData<Data>({ read }: ReadRequest<Data>, signal: AbortSignal): Promise<GoodResult<Data>> {
  let response: ApiResult<Data>;
  try {
    response = await read(signal);
  } catch (error) {
    console.error('Reading failed:', error);
    const { message = '', status = 500 } = error as Partial<ApiFailure>;
    throw new ReadError({ error: message || 'Unknown error', status });
  }
  if (response.error !== undefined) throw new ReadError(response);
  return response;
}

// Renders a response in the same tick in which it arrives.
notifyManager.setScheduler(queueMicrotask);

const newClient = () =>
  new QueryClient({
    defaultOptions: {
      queries: {
        // Without a connection a reading fails instead of waiting. `useReading` repeats it.
        networkMode: 'always',
        retry: false,
        refetchOnReconnect: false,
        refetchOnWindowFocus: false,
      },
    },
  });

type Options<Data> = QueryObserverOptions<GoodResult<Data>, ReadError, GoodResult<Data>>;

const toQueryOptions = <Data>(request: ReadRequest<Data>): Options<Data> => ({
  queryKey: request.key ?? ['nothing'],
  queryFn: ({ signal }) => fetchData(request, signal),
  enabled: request.isEnabled,
  staleTime: request.freshForMs,
  gcTime: request.discardOnClose ? 0 : CACHE_TIME_MS,
  // An earlier failure is gone in the first render that reads again.
  _optimisticResults: 'optimistic',
});

/** The state that a component renders. A background refresh is not part of it, unless the last attempt failed. */
interface ReadState<Data> {
  response: GoodResult<Data> | undefined;
  isLoading: boolean;
  failure: FailedResult | null;
}
const toReadState = <Data>(result: QueryObserverResult<GoodResult<Data>, ReadError>): ReadState<Data> => ({
  response: result.data,
  isLoading: result.isPending,
  failure: result.error && !result.isFetching ? result.error.response : null,
});

/** Observes one reading for a component. */
export class ReadObserver<Data> {
  private readonly client: QueryClient;
  private readonly observer: QueryObserver<GoodResult<Data>, ReadError>;
  private state: ReadState<Data>;
  private previous: GoodResult<Data> | undefined;

  constructor(queryCache: AccountQueryCache, request: ReadRequest<Data>) {
    this.client = queryCache.client ??= newClient();
    this.observer = new QueryObserver(this.client, toQueryOptions(request));
    this.state = toReadState(this.observer.getCurrentResult());
  }

  subscribe = (listener: () => void): (() => void) => {
    const stop = this.observer.subscribe(notifyManager.batchCalls(listener));
    // Picks up changes between rendering and subscribing.
    this.observer.updateResult();
    return stop;
  };

  /** Returns the same object until there is something new to render. */
  snapshot = (): ReadState<Data> => {
    const current = toReadState(this.observer.getCurrentResult());
    const { response, isLoading, failure } = this.state;
    if (current.response !== response || current.isLoading !== isLoading || current.failure !== failure)
      this.state = current;
    return this.state;
  };

  setRequest(request: ReadRequest<Data>): void {
    this.previous = this.observer.getCurrentResult().data ?? this.previous;
    this.observer.setOptions(toQueryOptions(request));
  }

  /** Returns the state for a request, already in the render that makes it. */
  stateOf(request: ReadRequest<Data>) {
    const options = this.client.defaultQueryOptions(toQueryOptions(request));
    const { response, isLoading, failure } = toReadState(this.observer.getOptimisticResult(options));
    const data = (response ?? (request.keepPreviousData ? this.previous : undefined))?.data;
    return { data: request.key ? data : undefined, isLoading, failure };
  }

  /** Reads again. Returns the new data, or undefined after a failure. */
  async refetch(): Promise<Data | undefined> {
    // A pending response may be older than the reason to read again.
    void this.observer.getCurrentQuery().cancel({ silent: true });
    const { isSuccess, data } = await this.observer.refetch();
    return isSuccess ? data.data : undefined;
  }

  /** Reads again, sharing a pending request with other components. */
  refetchShared(): void {
    void this.observer.refetch({ cancelRefetch: false });
  }

  change(update: (data: Data) => Data): void {
    const { queryKey, state } = this.observer.getCurrentQuery();
    this.client.setQueryData<GoodResult<Data>>(
      queryKey,
      (current) => current && { ...current, data: update(current.data) },
    );
    if (state.fetchStatus === 'fetching') void this.refetch();
  }
}
