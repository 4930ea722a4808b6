import type { ApiResult, FailedResult } from '@/core/http';
import { createStoreReading } from '@/core/reading/store-reading';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { MIN_AWAY_MS, onReturn } from '@/platform/on-return';
import { deleteBackgroundCheckCompany, getBackgroundCheckQueue } from '../api';
import { EMPTY_COMPANY_RECORD_FILTER } from '../records/filter';
import type { BackgroundCheckRecord } from '../types';
import { startPolling } from './polling';
import { countRecordPages, readRecordPage, readMovedAway } from './record-pages';
import type { RecordQuery, RecordsAndQueue, SliceContext } from './types';

const SEARCH_DELAY_MS = 300;

interface RecordPage {
  items: BackgroundCheckRecord[];
  total: number;
  movedAway: readonly BackgroundCheckRecord[];
}

const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/** Loads the queue and the records and keeps them up to date. */
export function createRecordsAndQueue({ get, set, dependencies, isMounted }: SliceContext): RecordsAndQueue {
  let searchTimer: ReturnType<typeof setTimeout> | undefined;

  const handleFailure = (query: RecordQuery, failure: FailedResult) => {
    const { hasFailed, records, recordsLoading: isUserWaiting, shownQuery } = get();
    set({ hasFailed: true });
    // Otherwise the list shows the failure in place of the records.
    const keepsRecords = records !== null && (!isUserWaiting || isSame(query, shownQuery));
    const isKnown = hasFailed && !isUserWaiting;
    if (isMounted() && keepsRecords && !isKnown)
      showGlobalErrorNotice(failure, { fallback: '背调记录加载失败' });
  };
  /** Records of another page or filter would look like the requested ones. */
  const clearRecords = (query: RecordQuery) => {
    const { shownQuery, total } = get();
    const isSameList = isSame({ ...shownQuery, page: query.page }, query);
    set({ records: null, movedAway: [], total: isSameList ? total : 0 });
  };
  const showRecords = (
    { items, total, movedAway }: RecordPage,
    query: RecordQuery,
    wasUserWaiting: boolean,
  ) => {
    const { records, movedAway: shownMovedAway, listVersion } = get();
    // Unchanged records keep their identity, so the list does not re-render.
    const isUnchanged = isSame(records, items) && isSame(shownMovedAway, movedAway);
    set({
      ...(isUnchanged ? {} : { records: items, movedAway }),
      total,
      shownQuery: query,
      listVersion: wasUserWaiting ? listVersion + 1 : listVersion,
      hasFailed: false,
    });
    get().openStartedChats();
    if (!isUnchanged) void get().findStarted();
    // The queue changes together with its companies. If it could not be read before, it probably can now.
    if (get().isQueueUnavailable || (!isUnchanged && !wasUserWaiting)) void get().loadQueue();
    const lastPage = countRecordPages(total);
    if (query.page > lastPage) get().goToRecordPage(lastPage);
  };
  const recordReading = createStoreReading({
    async read(query: RecordQuery, signal): Promise<ApiResult<RecordPage>> {
      const response = await readRecordPage(query);
      if (response.error !== undefined) {
        if (!signal.aborted) handleFailure(query, response);
        return response;
      }
      // Only background refreshes keep records that are no longer listed.
      const movedAway = get().recordsLoading ? [] : await readMovedAway(response.data.items, get());
      return { ...response, data: { ...response.data, movedAway } };
    },
    show({ isLoading, failure, isCurrent }, answer, query) {
      const wasUserWaiting = get().recordsLoading;
      set({ recordsLoading: isLoading });
      if (failure && !isCurrent) clearRecords(query);
      if (answer) showRecords(answer.data, query, wasUserWaiting);
    },
  });
  const queueReading = createStoreReading({
    async read() {
      const response = await getBackgroundCheckQueue();
      set({ isQueueUnavailable: response.error !== undefined && !get().queue });
      return response;
    },
    show(_, answer) {
      if (!answer) return;
      const { queue } = get();
      // Points are refunded when a check has failed.
      if (queue && answer.data.used_companies < queue.used_companies)
        emitCrossPlatformEvent('credit_done', {});
      set({ queue: isSame(queue, answer.data) ? queue : answer.data });
      get().openStartedChats();
    },
  });
  const loadRecords = () => {
    const { page, keyword, filter } = get();
    return recordReading.load({ page, keyword, filter });
  };

  /** Skips background requests of guests, which would open the sign-in dialog. */
  const ifSignedIn = (action: () => void) => () => {
    if (dependencies.isSignedIn()) action();
  };

  const applyFilter = (change: Partial<Pick<RecordsAndQueue, 'search' | 'keyword' | 'filter'>>) => {
    clearTimeout(searchTimer);
    set({ ...change, page: 1 });
    void loadRecords();
  };

  return {
    queue: null,
    isQueueUnavailable: false,
    records: null,
    movedAway: [],
    total: 0,
    shownQuery: { page: 1, keyword: '', filter: EMPTY_COMPANY_RECORD_FILTER },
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
      await queueReading.restart();
    },
    loadRecords,
    async refreshRecords() {
      const [{ error }] = await Promise.all([loadRecords(), get().loadQueue()]);
      if (error === undefined) showGlobalToast('刷新成功', 'success');
    },
    async reload() {
      await Promise.all([recordReading.restart(), get().loadQueue()]);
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
      const { records, page } = get();
      const total = Math.max(0, get().total - 1);
      set({
        recordToDelete: null,
        page: Math.min(page, countRecordPages(total)),
        // Removed immediately, even if the next load fails.
        records: records?.filter(({ record_id }) => record_id !== recordToDelete.record_id) ?? null,
        total,
      });
      showGlobalToast('删除成功', 'success');
      await Promise.all([loadRecords(), get().loadQueue()]);
    },

    start(store) {
      const { loadQueue } = get();
      void loadRecords();
      void loadQueue();
      const stopPolling = startPolling(store, {
        pollRecords: ifSignedIn(() => void recordReading.poll()),
        pollQueue: ifSignedIn(() => void queueReading.poll()),
      });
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
