import {
  notifyManager,
  QueryClient,
  QueryObserver,
  type QueryObserverOptions,
  type QueryObserverResult,
} from '@tanstack/query-core';
import type { ApiFailure, ApiResult, FailedResult, GoodResult } from '@/core/http';
import type { AccountReadings } from './account-readings';

/** What a screen asks for at the moment. */
export interface Question<Data> {
  key: readonly unknown[] | null;
  read: (signal: AbortSignal) => Promise<ApiResult<Data>>;
  isOn: boolean;
  freshForMs: number;
  keepPreviousData: boolean;
  discardOnClose: boolean;
}

/** How long an answer outlives the last screen that showed it. */
const KEPT_FOR_MS = 5 * 60_000;

/** What the library is told of a reading that failed. */
class Refusal extends Error {
  constructor(readonly answer: FailedResult) {
    super(answer.error);
  }
}

async function askFor<Data>({ read }: Question<Data>, signal: AbortSignal): Promise<GoodResult<Data>> {
  let answer: ApiResult<Data>;
  try {
    answer = await read(signal);
  } catch (thrown) {
    console.error('Reading failed:', thrown);
    const { message = '', status = 500 } = thrown as Partial<ApiFailure>;
    throw new Refusal({ error: message || 'Unknown error', status });
  }
  if (answer.error !== undefined) throw new Refusal(answer);
  return answer;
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

type Options<Data> = QueryObserverOptions<GoodResult<Data>, Refusal, GoodResult<Data>>;

const queryOf = <Data>(question: Question<Data>): Options<Data> => ({
  queryKey: question.key ?? ['nothing'],
  queryFn: ({ signal }) => askFor(question, signal),
  enabled: question.isOn,
  staleTime: question.freshForMs,
  gcTime: question.discardOnClose ? 0 : KEPT_FOR_MS,
  _optimisticResults: 'optimistic',
});

/** What a screen can tell apart: that something is read again is not among it, unless it had failed. */
interface Shown<Data> {
  answer: GoodResult<Data> | undefined;
  isLoading: boolean;
  failure: FailedResult | null;
}
const shownOf = <Data>(result: QueryObserverResult<GoodResult<Data>, Refusal>): Shown<Data> => ({
  answer: result.data,
  isLoading: result.isPending,
  failure: result.error && !result.isFetching ? result.error.answer : null,
});

/** One screen's eye on what it reads. */
export class Watch<Data> {
  private readonly client: QueryClient;
  private readonly observer: QueryObserver<GoodResult<Data>, Refusal>;
  private shown: Shown<Data>;
  private previous: GoodResult<Data> | undefined;

  constructor(account: AccountReadings, question: Question<Data>) {
    this.client = account.client ??= newClient();
    this.observer = new QueryObserver(this.client, queryOf(question));
    this.shown = shownOf(this.observer.getCurrentResult());
  }

  subscribe = (listener: () => void): (() => void) => {
    const stop = this.observer.subscribe(notifyManager.batchCalls(listener));
    // What came between the drawing and now.
    this.observer.updateResult();
    return stop;
  };

  /** The same object until a screen has something else to show. */
  snapshot = (): Shown<Data> => {
    const now = shownOf(this.observer.getCurrentResult());
    const { answer, isLoading, failure } = this.shown;
    if (now.answer !== answer || now.isLoading !== isLoading || now.failure !== failure) this.shown = now;
    return this.shown;
  };

  ask(question: Question<Data>): void {
    this.previous = this.observer.getCurrentResult().data ?? this.previous;
    this.observer.setOptions(queryOf(question));
  }

  /** How things stand for a question, in the very drawing that asks it. */
  stateOf(question: Question<Data>) {
    const options = this.client.defaultQueryOptions(queryOf(question));
    const { answer, isLoading, failure } = shownOf(this.observer.getOptimisticResult(options));
    const data = (answer ?? (question.keepPreviousData ? this.previous : undefined))?.data;
    return { data: question.key ? data : undefined, isLoading, failure };
  }

  /** Gives the new answer, or nothing if it failed. */
  async again(): Promise<Data | undefined> {
    // The answer on its way may be older than the reason to ask again.
    void this.observer.getCurrentQuery().cancel({ silent: true });
    const { isSuccess, data } = await this.observer.refetch();
    return isSuccess ? data.data : undefined;
  }

  /** One request is enough for all screens that ask the same. */
  join(): void {
    void this.observer.refetch({ cancelRefetch: false });
  }

  change(update: (data: Data) => Data): void {
    const { queryKey, state } = this.observer.getCurrentQuery();
    this.client.setQueryData<GoodResult<Data>>(
      queryKey,
      (known) => known && { ...known, data: update(known.data) },
    );
    if (state.fetchStatus === 'fetching') void this.again();
  }
}
