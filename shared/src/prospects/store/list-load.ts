import type { ProspectListScope } from '../data/calls/companies';
import { fetchProspectCompaniesIncremental } from '../data/pages';
import type { Companies } from './by-id';
import { mergeCompaniesForIncrementalDisplay, reconcileCompaniesWithPrevious } from './merge';

export interface ListState {
  companies: Companies;
  /** Nothing to show yet: the first page is on its way. */
  bootstrapping: boolean;
  loadingMore: boolean;
  /** The last load broke off; what had come stays. */
  failed: boolean;
  /** Every page has come since the list was last empty. */
  complete: boolean;
}
interface ListPlace {
  read(): Companies;
  write(state: ListState): void;
}
interface ListLoad {
  /** Reads the list now, in place of a load that is under way. Gives it as it then is, also after a failure. */
  load(
    scope: ProspectListScope,
    begins?: { isEmpty?: boolean; isBootstrapping?: boolean },
  ): Promise<Companies>;
  /** Reads it after the load that is under way, once, however often this is asked for. */
  loadLater(scope: ProspectListScope): void;
  stop(): void;
}

const IDLE = { bootstrapping: false, loadingMore: false, failed: false };

/** Keeps one list as the service has it. At most one load of it is under way. */
export function createListLoad({ read, write: show }: ListPlace): ListLoad {
  let complete = false;
  const write = (state: Omit<ListState, 'complete'>) => show({ ...state, complete });
  let running: AbortController | undefined;
  let next: ProspectListScope | undefined;
  let hasFailed = false;

  function halt(): void {
    running?.abort();
    running = next = undefined;
  }

  async function load(
    scope: ProspectListScope,
    { isEmpty = false, isBootstrapping = isEmpty }: { isEmpty?: boolean; isBootstrapping?: boolean } = {},
  ): Promise<Companies> {
    halt();
    const { signal } = (running = new AbortController());
    complete &&= !isEmpty;
    write({ ...IDLE, companies: isEmpty ? [] : read(), bootstrapping: isBootstrapping });
    // The list when the page was asked for, and when the first one was.
    let [asked, begun] = [read(), read()];
    const { companies, isSteady, failure } = await fetchProspectCompaniesIncremental(
      scope,
      ({ page, pageData, done }) => {
        if (signal.aborted) return;
        if (page === 1) begun = asked;
        const merged = mergeCompaniesForIncrementalDisplay(read(), pageData, asked);
        write({ ...IDLE, companies: merged, loadingMore: page > 1 || !done });
        asked = read();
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
        : reconcileCompaniesWithPrevious(read(), companies, { begun, keepsAll: !isSteady }),
      failed: failure !== undefined,
    });
    hasFailed = failure !== undefined;
    const wanted = next;
    halt();
    if (wanted) void loadAfterChange(wanted);
    return read();
  }

  /** Something was changed that the list does not show yet: one failed reading is not enough to leave it so. */
  async function loadAfterChange(scope: ProspectListScope): Promise<void> {
    await load(scope);
    if (hasFailed && !running) await load(scope);
  }

  return {
    load,
    loadLater(scope) {
      if (running) next = scope;
      else void loadAfterChange(scope);
    },
    stop() {
      if (running) write({ ...IDLE, companies: read() });
      halt();
    },
  };
}
