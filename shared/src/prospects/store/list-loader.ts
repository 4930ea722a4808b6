import type { ProspectListScope } from '../data/calls/companies';
import { fetchProspectCompaniesIncremental } from '../data/pages';
import type { Companies } from './by-id';
import { mergeCompaniesForIncrementalDisplay, reconcileCompaniesWithPrevious } from './merge';

export interface ListState {
  companies: Companies;
  /** The first page is loading and there is nothing to show. */
  bootstrapping: boolean;
  loadingMore: boolean;
  /** The last load failed; companies loaded before it stay. */
  failed: boolean;
  /** All pages have been loaded since the list was last empty. */
  complete: boolean;
}
interface ListTarget {
  read(): Companies;
  write(state: ListState): void;
}
interface ListLoader {
  /** Reads the list, cancelling a pending load. Returns the resulting list, also after a failure. */
  load(
    scope: ProspectListScope,
    options?: { isEmpty?: boolean; isBootstrapping?: boolean },
  ): Promise<Companies>;
  /** Reads the list after the pending load; repeated calls are merged. */
  queueLoad(scope: ProspectListScope): void;
  stop(): void;
}

const IDLE = { bootstrapping: false, loadingMore: false, failed: false };

/** Synchronizes one list with the service. At most one load is pending. */
export function createListLoader({ read, write: show }: ListTarget): ListLoader {
  let complete = false;
  const write = (state: Omit<ListState, 'complete'>) => show({ ...state, complete });
  let pendingLoad: AbortController | undefined;
  let queuedScope: ProspectListScope | undefined;
  let hasFailed = false;

  function abort(): void {
    pendingLoad?.abort();
    pendingLoad = queuedScope = undefined;
  }

  async function load(
    scope: ProspectListScope,
    { isEmpty = false, isBootstrapping = isEmpty }: { isEmpty?: boolean; isBootstrapping?: boolean } = {},
  ): Promise<Companies> {
    abort();
    const { signal } = (pendingLoad = new AbortController());
    complete &&= !isEmpty;
    write({ ...IDLE, companies: isEmpty ? [] : read(), bootstrapping: isBootstrapping });
    // The list when the current and when the first page was requested: differences to it are newer than the response.
    let listAtRequest = read();
    let listAtStart = listAtRequest;
    const { companies, isUnchanged, failure } = await fetchProspectCompaniesIncremental(
      scope,
      ({ page, pageData, done }) => {
        if (signal.aborted) return;
        if (page === 1) listAtStart = listAtRequest;
        const merged = mergeCompaniesForIncrementalDisplay(read(), pageData, listAtRequest);
        write({ ...IDLE, companies: merged, loadingMore: page > 1 || !done });
        listAtRequest = read();
      },
      { signal },
    );
    if (signal.aborted) return read();
    if (failure) console.error('refreshCompanies failed:', failure.error);
    else complete = true;
    write({
      ...IDLE,
      companies: failure
        ? read()
        : reconcileCompaniesWithPrevious(read(), companies, {
            atStart: listAtStart,
            keepMissing: !isUnchanged,
          }),
      failed: failure !== undefined,
    });
    hasFailed = failure !== undefined;
    const queued = queuedScope;
    abort();
    if (queued) void loadAfterChange(queued);
    return read();
  }

  /** Retries once, because the list does not contain a known change yet. */
  async function loadAfterChange(scope: ProspectListScope): Promise<void> {
    await load(scope);
    if (hasFailed && !pendingLoad) await load(scope);
  }

  return {
    load,
    queueLoad(scope) {
      if (pendingLoad) queuedScope = scope;
      else void loadAfterChange(scope);
    },
    stop() {
      if (pendingLoad) write({ ...IDLE, companies: read() });
      abort();
    },
  };
}
