import {
  keepPreviousData,
  notifyManager,
  QueryClient,
  QueryObserver,
  type QueryObserverOptions,
} from '@tanstack/query-core';
import type { ApiResult } from '@/core/http';
import type { AccountReadings } from './account-readings';

/** What a screen asks for at the moment. */
export interface Question<Data> {
  key: readonly unknown[] | null;
  read: (signal: AbortSignal) => Promise<ApiResult<Data>>;
  isOn: boolean;
  freshForMs: number;
  keepsPrevious: boolean;
}

class Refusal extends Error {
  constructor(readonly answer: ApiResult) {
    super(answer.error);
  }
}

// An answer is drawn in the turn in which it comes.
notifyManager.setScheduler(queueMicrotask);

const newClient = () =>
  new QueryClient({
    defaultOptions: {
      queries: {
        networkMode: 'always',
        retry: false,
        refetchOnReconnect: false,
        refetchOnWindowFocus: false,
      },
    },
  });

type Options<Data> = QueryObserverOptions<ApiResult<Data>, Error, ApiResult<Data>>;

const queryOf = <Data>({ key, read, isOn, freshForMs, keepsPrevious }: Question<Data>): Options<Data> => ({
  queryKey: key ?? ['nothing'],
  queryFn: async ({ signal }) => {
    const answer = await read(signal);
    if (answer.error !== undefined) throw new Refusal(answer);
    return answer;
  },
  enabled: isOn,
  staleTime: freshForMs,
  placeholderData: keepsPrevious ? keepPreviousData : undefined,
  _optimisticResults: 'optimistic',
});

function failureOf(thrown: Error): ApiResult {
  if (thrown instanceof Refusal) return thrown.answer;
  return { error: thrown.message || 'Unknown error', status: 500 };
}

/** One screen's eye on what it reads. */
export class Watch<Data> {
  private readonly client: QueryClient;
  private readonly observer: QueryObserver<ApiResult<Data>>;

  constructor(account: AccountReadings, question: Question<Data>) {
    this.client = account.client ??= newClient();
    this.observer = new QueryObserver(this.client, queryOf(question));
  }

  subscribe = (listener: () => void): (() => void) => {
    const stop = this.observer.subscribe(notifyManager.batchCalls(listener));
    // What came between the drawing and now.
    this.observer.updateResult();
    return stop;
  };

  snapshot = () => this.observer.getCurrentResult();

  ask(question: Question<Data>): void {
    this.observer.setOptions(queryOf(question));
  }

  /** How things stand for a question, in the very drawing that asks it. */
  stateOf(question: Question<Data>) {
    const { data, error, isFetching, isPending, isPlaceholderData } = this.observer.getOptimisticResult(
      this.client.defaultQueryOptions(queryOf(question)),
    );
    return {
      data: question.key ? data?.data : undefined,
      isLoading: isPending || isPlaceholderData,
      failure: error && !isFetching ? failureOf(error) : null,
    };
  }

  /** The answer on its way may be older than the reason to ask again. */
  again(): void {
    void this.observer.getCurrentQuery().cancel({ revert: true });
    void this.observer.refetch();
  }

  /** Like `again`, but one request is enough for all screens that ask the same. */
  join(): void {
    void this.observer.refetch({ cancelRefetch: false });
  }

  change(update: (data: Data) => Data): void {
    const query = this.observer.getCurrentQuery();
    const wasReading = query.state.fetchStatus !== 'idle';
    void query.cancel({ revert: true });
    this.client.setQueryData<ApiResult<Data>>(query.queryKey, (known) =>
      known?.data === undefined ? known : { ...known, data: update(known.data) },
    );
    if (wasReading) void this.observer.refetch();
  }
}
