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
import { keepPolling } from './polls';
import type { Following, Part } from './types';

export const RECORD_PAGE_SIZE = 20;
/** How many pages are searched for records that have left the one on show. */
const PAGES_AGAIN = 5;
const SEARCH_WAITS_MS = 300;
const LOAD_FAILED = '背调记录加载失败';

type Records = readonly BackgroundCheckRecord[];
type RecordList = ApiResult<{ items: BackgroundCheckRecord[]; total: number }>;

export const pageCount = (total: number): number => Math.max(1, Math.ceil(total / RECORD_PAGE_SIZE));
export const isNarrowed = ({ keyword, filter }: Pick<Following, 'keyword' | 'filter'>): boolean =>
  keyword !== '' || countActiveFilters(filter) > 0;

const isSame = (one: unknown, other: unknown): boolean => JSON.stringify(one) === JSON.stringify(other);

/**
 * These records as they are now; unchanged where they cannot be read. New checks push a record to a later page, and
 * without the filter it stands further down than with it. One that is on none of these pages has been deleted.
 */
async function readAgain(records: Records, page: number): Promise<Records> {
  const missing = new Set(records.map(({ record_id }) => record_id));
  const found: BackgroundCheckRecord[] = [];
  // A deletion moves it to the page before.
  for (let at = Math.max(1, page - 1); at < page + PAGES_AGAIN; at += 1) {
    const answer = await listBackgroundCheckCompanies({ page: at, page_size: RECORD_PAGE_SIZE });
    if (answer.error !== undefined) return records;
    found.push(...answer.data.items.filter(({ record_id }) => missing.delete(record_id)));
    if (!missing.size || at >= pageCount(answer.data.total)) break;
  }
  return found;
}

/** The queue and the records, kept up to date. */
export function createFollowing({ get, set, around, isShown }: Part): Following {
  const nextQueue = latestRun();
  const nextRecords = latestRun();
  let typing: ReturnType<typeof setTimeout> | undefined;
  /** Several clocks and deeds ask at once: what nobody waits for is asked once. */
  let quietly: Promise<RecordList> | null = null;
  let quietQueue: Promise<unknown> | null = null;
  /** The user waits for a list: whatever answer comes next is that. */
  let isAwaited = false;

  /** What a quiet reading no longer lists. */
  const readLeft = async (items: Records): Promise<Records> => {
    const { records, left } = get();
    if (isAwaited) return [];
    const listed = new Set(items.map(({ record_id }) => record_id));
    const missing = [...left, ...(records ?? [])].filter(({ record_id }) => !listed.has(record_id));
    return missing.some((record) => isActiveRecord(record) || !left.includes(record))
      ? readAgain(missing, get().page)
      : missing;
  };

  const readRecords = async (quiet: boolean): Promise<RecordList> => {
    const isCurrent = nextRecords();
    const { page, keyword, filter } = get();
    const answer = await listBackgroundCheckCompanies({
      page,
      page_size: RECORD_PAGE_SIZE,
      keyword: toSearchQuery(keyword),
      source: filter.source === 'all' ? undefined : filter.source,
      status: filter.status === 'all' ? undefined : filter.status,
    });
    const left = answer.error === undefined ? await readLeft(answer.data.items) : [];
    if (!isCurrent()) return answer;
    if (answer.error === undefined) {
      const { items, total } = answer.data;
      const isUnchanged = isSame(get().records, items) && isSame(get().left, left);
      // Whoever shows them redraws only when there is something new.
      const edition = get().edition + Number(isAwaited);
      isAwaited = false;
      set({ ...(isUnchanged ? {} : { records: items, left }), total, edition, hasFailed: false });
      get().settleAwaited();
      void get().settleHandedIn();
      if (page > pageCount(total)) get().goToRecordPage(pageCount(total));
    } else {
      const { hasFailed, records } = get();
      set({ hasFailed: true });
      // An empty place says so itself, and a clock that fails again has nothing new to tell.
      if (records && isShown() && !(quiet && hasFailed))
        showGlobalErrorNotice(answer, { fallback: LOAD_FAILED });
    }
    set({ recordsLoading: false });
    return answer;
  };
  const loadRecords: Following['loadRecords'] = ({ quiet = false } = {}) => {
    if (!quiet) {
      isAwaited = true;
      set({ recordsLoading: true });
    }
    return readRecords(quiet);
  };
  const poll = () => {
    const { records } = get();
    quietly ??= loadRecords({ quiet: true }).finally(() => {
      quietly = null;
      // The queue moves with its companies, and stands above them.
      if (get().records !== records) void get().loadQueue();
    });
  };

  const pollQueue = () => {
    quietQueue ??= get()
      .loadQueue()
      .finally(() => (quietQueue = null));
  };

  /** Whoever does not want to sign in now is not asked again by a clock. */
  const ifSignedIn = (look: () => void) => () => {
    if (around.isSignedIn()) look();
  };

  const narrow = (change: Partial<Pick<Following, 'search' | 'keyword' | 'filter'>>) => {
    clearTimeout(typing);
    const { keyword, filter, page } = get();
    set({ ...change, page: 1 });
    const now = get();
    if (now.keyword !== keyword || now.filter !== filter || page !== 1) void loadRecords();
  };

  return {
    queue: null,
    isQueueAsked: false,
    records: null,
    left: [],
    total: 0,
    edition: 0,
    recordsLoading: true,
    hasFailed: false,
    page: 1,
    search: '',
    keyword: '',
    filter: EMPTY_COMPANY_RECORD_FILTER,
    doomed: null,
    isDeleting: false,

    async loadQueue() {
      const isCurrent = nextQueue();
      const { data, error } = await getBackgroundCheckQueue();
      set({ isQueueAsked: true });
      if (error !== undefined || !isCurrent()) return get().queue;
      const { queue } = get();
      // A check that ended may have failed, and its charge been returned.
      if (queue && data.used_companies < queue.used_companies) emitCrossPlatformEvent('credit_done', {});
      set({ queue: isSame(queue, data) ? queue : data });
      get().settleAwaited();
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
      clearTimeout(typing);
      typing = setTimeout(get().applySearch, SEARCH_WAITS_MS);
    },
    applySearch: () => narrow({ keyword: get().search.trim() }),
    setFilter: (filter) => narrow({ filter }),
    clearRecordSearch: () => narrow({ search: '', keyword: '', filter: EMPTY_COMPANY_RECORD_FILTER }),
    goToRecordPage(page) {
      if (page === get().page) return;
      set({ page });
      void loadRecords();
    },

    askToDelete(doomed) {
      if (!get().isDeleting) set({ doomed });
    },
    async deleteRecord() {
      const { doomed, isDeleting } = get();
      if (!doomed || isDeleting) return;
      set({ isDeleting: true });
      const answer = await deleteBackgroundCheckCompany(doomed.record_id);
      set({ isDeleting: false });
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, { fallback: '删除背调记录失败' });
        return;
      }
      if (doomed.report_key) around.closeReport(doomed.report_key);
      const { records, page, total } = get();
      const isLast = page > 1 && records?.length === 1 && records[0]?.record_id === doomed.record_id;
      set({
        doomed: null,
        page: isLast ? page - 1 : page,
        // Gone, whatever becomes of the next reading.
        records: records?.filter(({ record_id }) => record_id !== doomed.record_id) ?? null,
        total: Math.max(0, total - 1),
      });
      showGlobalToast('删除成功', 'success');
      await Promise.all([loadRecords(), get().loadQueue()]);
    },

    follow(store) {
      const { loadQueue } = get();
      void loadRecords();
      void loadQueue();
      const stopPolling = keepPolling(store, { poll: ifSignedIn(poll), pollQueue: ifSignedIn(pollQueue) });
      // Checks are also begun in other windows, in chats and on phones: nothing here moves, and no clock strikes.
      const stopLooking = onReturn(
        ifSignedIn(() => void get().reload()),
        MIN_AWAY_MS,
      );
      const online = ifSignedIn(() => {
        if (get().hasFailed) void loadRecords();
        void loadQueue();
      });
      window.addEventListener('online', online);
      return () => {
        clearTimeout(typing);
        stopPolling();
        stopLooking();
        window.removeEventListener('online', online);
      };
    },
  };
}
