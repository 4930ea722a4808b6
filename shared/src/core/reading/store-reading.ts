import type { ApiResult, FailedResult } from '@/core/http';

/** What a store shows about its data, beside the data. */
export interface ReadingStatus {
  /** The user is waiting for an answer. */
  isLoading: boolean;
  /** The user's last load failed; the data before it stays. */
  failure: FailedResult | null;
  /**
   * The data answers the current query. Until it does, lists show that they load, or the failure, and nothing in them can
   * be selected.
   */
  isCurrent: boolean;
}

interface Source<Data, Query> {
  /** A function of the domain's `api.ts`. The signal aborts when the answer is no longer wanted. */
  read: (query: Query, signal: AbortSignal) => Promise<ApiResult<Data>>;
  /** Returns data of the store. If it changes during a request, the answer may lack the change, and is read again. */
  outdatedByChangeOf?: (() => unknown) | undefined;
  /** Writes the status into the store, with the data of an answer that counts. May load another query. */
  show: (status: ReadingStatus, answer: { data: Data } | undefined, query: Query) => void;
}

/** All promises resolve to the answer that counts in the end, also if a newer request has replaced theirs. */
export interface StoreReading<Data, Query> {
  /** Reads for the user, who sees that it loads or fails. Replaces a pending request. */
  load(query: Query): Promise<ApiResult<Data>>;
  /** Loads without the user asking: the failure of this query stays visible, with its "重试", until an answer arrives. */
  loadAutomatically(query: Query): Promise<ApiResult<Data>>;
  /** Reads again unnoticed, after an event or an action: after the pending request, and once for all callers. */
  refresh(): Promise<ApiResult<Data>>;
  /** Reads again unnoticed after an action that changed nothing in the store. A pending request is outdated. */
  restart(): Promise<ApiResult<Data>>;
  /** Reads again unnoticed, unless a request is pending: for timers, which know of no change. */
  poll(): Promise<ApiResult<Data>>;
  /** Ignores what is pending. */
  stop(): void;
}

const STOPPED: FailedResult = { error: '已取消', status: 499 };

/**
 * Reads data that a store keeps, as `useReading` does for components. An answer counts only if nothing newer was asked for,
 * and nothing changed here, since its request.
 */
export function createStoreReading<Data, Query = void>({
  read,
  outdatedByChangeOf = () => null,
  show,
}: Source<Data, Query>): StoreReading<Data, Query> {
  let status: ReadingStatus = { isLoading: false, failure: null, isCurrent: false };
  let query: Query;
  let pending: AbortController | undefined;
  let newest: Promise<ApiResult<Data>> = Promise.resolve(STOPPED);
  /** The result of `outdatedByChangeOf` when the pending request was sent. */
  let before: unknown;
  /** `refresh` was called since then. */
  let needsRefresh = false;

  function update(part: Partial<ReadingStatus>, answer?: { data: Data }): void {
    status = { ...status, ...part };
    show(status, answer, query);
  }

  function abort(): void {
    pending?.abort();
    pending = undefined;
    needsRefresh = false;
  }
  function start(): Promise<ApiResult<Data>> {
    abort();
    before = outdatedByChangeOf();
    pending = new AbortController();
    newest = receive(pending);
    return newest;
  }
  async function receive({ signal }: AbortController): Promise<ApiResult<Data>> {
    const response = await read(query, signal);
    if (signal.aborted) return newest;
    if (outdatedByChangeOf() !== before) return start();
    pending = undefined;
    if (response.error === undefined) update({ isLoading: false, failure: null, isCurrent: true }, response);
    else if (status.isLoading) update({ isLoading: false, failure: response });
    // `show` may have loaded another query.
    return pending ? newest : response;
  }

  const isAsked = (next: Query) => JSON.stringify(next) === JSON.stringify(query);
  function load(next: Query): Promise<ApiResult<Data>> {
    const isCurrent = isAsked(next) && status.isCurrent;
    query = next;
    update({ isLoading: true, failure: null, isCurrent });
    return start();
  }
  const poll = async () => (pending ? newest : start());

  return {
    load,
    loadAutomatically: (next) => (status.failure && isAsked(next) ? poll() : load(next)),
    poll,
    async refresh() {
      if (!pending || outdatedByChangeOf() !== before) return start();
      needsRefresh = true;
      await newest;
      // The first caller to continue sends the request; the others share it.
      return needsRefresh ? start() : newest;
    },
    restart: start,
    stop() {
      abort();
      newest = Promise.resolve(STOPPED);
      if (status.isLoading) update({ isLoading: false });
    },
  };
}
