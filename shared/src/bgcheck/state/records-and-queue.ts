import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { latestRun } from '@/platform/latest-run';
import { MIN_AWAY_MS, onReturn } from '@/platform/on-return';
import { toSearchQuery } from '@/platform/search-query';
import { deleteBackgroundCheckCompany, getBackgroundCheckQueue, listBackgroundCheckCompanies } from '../api';
import { countActiveFilters, EMPTY_COMPANY_RECORD_FILTER } from '../records/filter';
import { isActiveRecord } from '../rules/active';
import type { BackgroundCheckRecord } from '../types';
import { startPolling } from './polling';
import type { RecordsAndQueue, SliceContext } from './types';

const RECORD_PAGE_SIZE = 20;
/** The number of pages searched for records that have left the current one. */
const MAX_SEARCHED_PAGES = 5;
const SEARCH_DELAY_MS = 300;
const LOAD_FAILED = '背调记录加载失败';

type Records = readonly BackgroundCheckRecord[];
type RecordList = ApiResult<{ items: BackgroundCheckRecord[]; total: number }>;

export const countRecordPages = (total: number): number => Math.max(1, Math.ceil(total / RECORD_PAGE_SIZE));
export const isFiltered = ({ keyword, filter }: Pick<RecordsAndQueue, 'keyword' | 'filter'>): boolean =>
  keyword !== '' || countActiveFilters(filter) > 0;

const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/**
 * Reloads records that are no longer on the current page. They are searched without the filter on the following pages; records
 * not found there were deleted. Returns them unchanged if loading fails.
 */
async function reloadMissing(records: Records, page: number): Promise<Records> {
  const missing = new Set(records.map(({ record_id }) => record_id));
  const found: BackgroundCheckRecord[] = [];
  // Starts one page earlier, since a deletion may have moved them up.
  for (let at = Math.max(1, page - 1); at < page + MAX_SEARCHED_PAGES; at += 1) {
    const response = await listBackgroundCheckCompanies({ page: at, page_size: RECORD_PAGE_SIZE });
    if (response.error !== undefined) return records;
    found.push(...response.data.items.filter(({ record_id }) => missing.delete(record_id)));
    if (!missing.size || at >= countRecordPages(response.data.total)) break;
  }
  return found;
}

/** Loads the queue and the records and keeps them up to date. */
export function createRecordsAndQueue({ get, set, dependencies, isMounted }: SliceContext): RecordsAndQueue {
  const startQueue = latestRun();
  const startRecords = latestRun();
  let searchTimer: ReturnType<typeof setTimeout> | undefined;
  // Pending background requests, shared by concurrent polls.
  let recordsPoll: Promise<RecordList> | null = null;
  let queuePoll: Promise<unknown> | null = null;
  /** The user has requested a list; the next response counts as that list, even from a background refresh. */
  let isUserWaiting = false;

  /** The records that a background refresh no longer lists. */
  const loadUnlisted = async (items: Records): Promise<Records> => {
    const { records, unlisted } = get();
    if (isUserWaiting) return [];
    const listed = new Set(items.map(({ record_id }) => record_id));
    const missing = [...unlisted, ...(records ?? [])].filter(({ record_id }) => !listed.has(record_id));
    // Records already known to be unlisted only change while their check is active.
    const mayHaveChanged = missing.some((record) => isActiveRecord(record) || !unlisted.includes(record));
    return mayHaveChanged ? reloadMissing(missing, get().page) : missing;
  };

  const readRecords = async (quiet: boolean): Promise<RecordList> => {
    const isCurrent = startRecords();
    const { page, keyword, filter } = get();
    const response = await listBackgroundCheckCompanies({
      page,
      page_size: RECORD_PAGE_SIZE,
      keyword: toSearchQuery(keyword),
      source: filter.source === 'all' ? undefined : filter.source,
      status: filter.status === 'all' ? undefined : filter.status,
    });
    const unlisted = response.error === undefined ? await loadUnlisted(response.data.items) : [];
    if (!isCurrent()) return response;
    if (response.error === undefined) {
      const { items, total } = response.data;
      // Unchanged records keep their identity, so the list does not re-render.
      const isUnchanged = isSame(get().records, items) && isSame(get().unlisted, unlisted);
      const listVersion = get().listVersion + Number(isUserWaiting);
      isUserWaiting = false;
      set({ ...(isUnchanged ? {} : { records: items, unlisted }), total, listVersion, hasFailed: false });
      get().openStartedChats();
      if (!isUnchanged) void get().removeStartedText();
      if (page > countRecordPages(total)) get().goToRecordPage(countRecordPages(total));
    } else {
      const { hasFailed, records } = get();
      set({ hasFailed: true });
      // No notice if the empty list already shows the error, or if a background refresh fails repeatedly.
      if (records && isMounted() && !(quiet && hasFailed))
        showGlobalErrorNotice(response, { fallback: LOAD_FAILED });
    }
    set({ recordsLoading: false });
    return response;
  };
  const loadRecords: RecordsAndQueue['loadRecords'] = ({ quiet = false } = {}) => {
    if (!quiet) {
      isUserWaiting = true;
      set({ recordsLoading: true });
    }
    return readRecords(quiet);
  };
  const poll = () => {
    const { records } = get();
    recordsPoll ??= loadRecords({ quiet: true }).finally(() => {
      recordsPoll = null;
      // The queue changes together with its companies.
      if (get().records !== records) void get().loadQueue();
    });
  };

  const pollQueue = () => {
    queuePoll ??= get()
      .loadQueue()
      .finally(() => (queuePoll = null));
  };

  /** Skips background requests of guests, which would open the sign-in dialog. */
  const ifSignedIn = (action: () => void) => () => {
    if (dependencies.isSignedIn()) action();
  };

  const applyFilter = (change: Partial<Pick<RecordsAndQueue, 'search' | 'keyword' | 'filter'>>) => {
    clearTimeout(searchTimer);
    const { keyword, filter, page } = get();
    set({ ...change, page: 1 });
    const current = get();
    if (current.keyword !== keyword || current.filter !== filter || page !== 1) void loadRecords();
  };

  return {
    queue: null,
    hasQueueResponse: false,
    records: null,
    unlisted: [],
    total: 0,
    listVersion: 0,
    recordsLoading: true,
    hasFailed: false,
    page: 1,
    search: '',
    keyword: '',
    filter: EMPTY_COMPANY_RECORD_FILTER,
    recordToDelete: null,
    isDeleting: false,

    async loadQueue() {
      const isCurrent = startQueue();
      const { data, error } = await getBackgroundCheckQueue();
      set({ hasQueueResponse: true });
      if (error !== undefined || !isCurrent()) return get().queue;
      const { queue } = get();
      // Points are refunded when a check has failed.
      if (queue && data.used_companies < queue.used_companies) emitCrossPlatformEvent('credit_done', {});
      set({ queue: isSame(queue, data) ? queue : data });
      get().openStartedChats();
      return data;
    },
    loadRecords,
    async refreshRecords() {
      const [{ error }] = await Promise.all([loadRecords(), get().loadQueue()]);
      if (error === undefined) showGlobalToast('刷新成功', 'success');
    },
    async reload() {
      await Promise.all([loadRecords({ quiet: true }), get().loadQueue()]);
    },

    setSearch(search) {
      set({ search });
      clearTimeout(searchTimer);
      searchTimer = setTimeout(get().applySearch, SEARCH_DELAY_MS);
    },
    applySearch: () => applyFilter({ keyword: get().search.trim() }),
    setFilter: (filter) => applyFilter({ filter }),
    clearRecordSearch: () => applyFilter({ search: '', keyword: '', filter: EMPTY_COMPANY_RECORD_FILTER }),
    goToRecordPage(page) {
      if (page === get().page) return;
      set({ page });
      void loadRecords();
    },

    setRecordToDelete(recordToDelete) {
      if (!get().isDeleting) set({ recordToDelete });
    },
    async deleteRecord() {
      const { recordToDelete, isDeleting } = get();
      if (!recordToDelete || isDeleting) return;
      set({ isDeleting: true });
      const response = await deleteBackgroundCheckCompany(recordToDelete.record_id);
      set({ isDeleting: false });
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, { fallback: '删除背调记录失败' });
        return;
      }
      if (recordToDelete.report_key) dependencies.closeReport(recordToDelete.report_key);
      const { records, page, total } = get();
      const isLast = page > 1 && records?.length === 1 && records[0]?.record_id === recordToDelete.record_id;
      set({
        recordToDelete: null,
        page: isLast ? page - 1 : page,
        // Removed immediately, even if the next load fails.
        records: records?.filter(({ record_id }) => record_id !== recordToDelete.record_id) ?? null,
        total: Math.max(0, total - 1),
      });
      showGlobalToast('删除成功', 'success');
      await Promise.all([loadRecords(), get().loadQueue()]);
    },

    start(store) {
      const { loadQueue } = get();
      void loadRecords();
      void loadQueue();
      const stopPolling = startPolling(store, { poll: ifSignedIn(poll), pollQueue: ifSignedIn(pollQueue) });
      // Polling is off without active checks, but checks may also be started in chats, other windows and devices.
      const stopReturn = onReturn(
        ifSignedIn(() => void get().reload()),
        MIN_AWAY_MS,
      );
      const onOnline = ifSignedIn(() => {
        if (get().hasFailed) void loadRecords();
        void loadQueue();
      });
      window.addEventListener('online', onOnline);
      return () => {
        clearTimeout(searchTimer);
        stopPolling();
        stopReturn();
        window.removeEventListener('online', onOnline);
      };
    },
  };
}
