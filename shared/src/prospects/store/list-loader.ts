import type { ApiResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import type { ProspectListScope } from '../data/calls/companies';
import { fetchProspectCompaniesIncremental } from '../data/pages';
import type { Companies } from './company-lists';
import { mergeCompaniesForIncrementalDisplay, reconcileCompaniesWithPrevious } from './merge';

interface ListState {
  companies: Companies;
  /** What the list shows: that its first page or more pages are awaited, or that the last load failed. */
  load: 'first-page' | 'more-pages' | 'failed' | 'idle';
  /** All pages have been loaded since the list was last cleared. */
  isComplete: boolean;
}
interface ListTarget {
  read(): Companies;
  write(state: ListState): void;
}
interface ListLoader {
  /**
   * Reads the list, cancelling a pending load. `isCleared` removes the current companies first. `showsStart` shows that
   * the first page is awaited. Returns the resulting list, also after a failure.
   */
  load(scope: ProspectListScope, options: { isCleared: boolean; showsStart: boolean }): Promise<Companies>;
  /** Reads the list after the pending load. Retries once, because the list does not contain a known change yet. */
  refresh(): Promise<void>;
  stop(): void;
}

/** Synchronizes one list with the service, page by page. */
export function createListLoader({ read, write }: ListTarget): ListLoader {
  let status: Omit<ListState, 'companies'> = { load: 'idle', isComplete: false };
  function show(part: Partial<typeof status>, companies = read()): void {
    status = { ...status, ...part };
    write({ ...status, companies });
  }

  async function readPages(scope: ProspectListScope, signal: AbortSignal): Promise<ApiResult<null>> {
    // The list when the current and when the first page was requested: differences to it are newer than the response.
    let listAtRequest = read();
    let listAtStart = listAtRequest;
    const { companies, isUnchanged, failure } = await fetchProspectCompaniesIncremental(
      scope,
      ({ page, pageData, done }) => {
        if (signal.aborted) return;
        if (page === 1) listAtStart = listAtRequest;
        const merged = mergeCompaniesForIncrementalDisplay(read(), pageData, listAtRequest);
        // A list with a single page never shows that it is loading more.
        show({ load: page > 1 || !done ? 'more-pages' : 'idle' }, merged);
        listAtRequest = read();
      },
      { signal },
    );
    const response = failure ?? { data: null, status: 200 };
    if (signal.aborted) return response;
    if (failure) {
      show({ load: 'failed' });
      return response;
    }
    const options = { atStart: listAtStart, keepMissing: !isUnchanged };
    show({ load: 'idle', isComplete: true }, reconcileCompaniesWithPrevious(read(), companies, options));
    return response;
  }
  // Changes made here during a load are merged company by company.
  const reading = createStoreReading({ read: readPages, show: () => undefined });

  return {
    async load(scope, { isCleared, showsStart }) {
      // Otherwise the list would appear to be empty during a retry.
      const isRetry = status.load === 'failed' && !read().length;
      const load = showsStart || isRetry ? 'first-page' : 'idle';
      if (isCleared) show({ load, isComplete: false }, []);
      else show({ load });
      await reading.load(scope);
      return read();
    },
    async refresh() {
      const { error } = await reading.refresh();
      if (error !== undefined && status.load === 'failed') await reading.refresh();
    },
    stop() {
      reading.stop();
      show({ load: status.load === 'failed' ? 'failed' : 'idle' });
    },
  };
}
