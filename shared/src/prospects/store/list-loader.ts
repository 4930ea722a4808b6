import type { ApiResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import type { ProspectListScope } from '../data/calls/companies';
import { fetchProspectCompaniesIncremental } from '../data/pages';
import type { Companies } from './company-lists';
import { mergeCompaniesForIncrementalDisplay, reconcileCompaniesWithPrevious } from './merge';

interface ListState {
  companies: Companies;
  /** The first page is loading. For the main list only set if there is nothing to show. */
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
  /**
   * Reads the list, cancelling a pending load. `isCleared` removes the current companies first. Returns the resulting
   * list, also after a failure.
   */
  load(
    scope: ProspectListScope,
    options?: { isCleared?: boolean; isBootstrapping?: boolean },
  ): Promise<Companies>;
  /** Reads the list after the pending load. Retries once, because the list does not contain a known change yet. */
  refresh(): Promise<void>;
  stop(): void;
}

const IDLE = { bootstrapping: false, loadingMore: false, failed: false };

/** Synchronizes one list with the service, page by page. */
export function createListLoader({ read, write }: ListTarget): ListLoader {
  let status = { ...IDLE, complete: false };
  const show = (part: Partial<typeof status>, companies = read()) =>
    write({ companies, ...(status = { ...status, ...part }) });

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
        show({ ...IDLE, loadingMore: page > 1 || !done }, merged);
        listAtRequest = read();
      },
      { signal },
    );
    if (failure) {
      if (!signal.aborted) show({ ...IDLE, failed: true });
      return failure;
    }
    const changes = { atStart: listAtStart, keepMissing: !isUnchanged };
    if (!signal.aborted)
      show({ ...IDLE, complete: true }, reconcileCompaniesWithPrevious(read(), companies, changes));
    return { data: null, status: 200 };
  }
  // Changes made here during a load are merged company by company.
  const reading = createStoreReading({ read: readPages, current: () => null, show: () => undefined });

  return {
    async load(scope, { isCleared = false, isBootstrapping = isCleared } = {}) {
      // Otherwise the list would appear to be empty during a retry.
      const isFirstPageMissing = status.failed && !read().length;
      show(
        {
          ...IDLE,
          bootstrapping: isBootstrapping || isFirstPageMissing,
          complete: status.complete && !isCleared,
        },
        isCleared ? [] : read(),
      );
      await reading.load(scope);
      return read();
    },
    async refresh() {
      const { error } = await reading.refresh();
      if (error !== undefined && status.failed) await reading.refresh();
    },
    stop() {
      reading.stop();
      show({ bootstrapping: false, loadingMore: false });
    },
  };
}
