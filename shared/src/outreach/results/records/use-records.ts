import { useEffect, useEffectEvent } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { getOutreachEmailRecord } from '../../calls/results';
import type { OutreachEmailRecord } from '../../model/email-record';
import type { OutreachEmailRecordsPanelProps } from '../../workbench/shell/props';
import { NO_FILTER, type EmailRecordsFilterState } from './filter';
import { PAGE_SIZE, loadRecordsPage } from './load-page';
import { useRecordsView, type RecordsView } from './use-records-view';
import { useUnreadReplies } from './use-unread-replies';

const SEARCH_WAIT_MS = 300;
/** Cached data would show read replies as unread again. */
const NO_CACHE = { discardOnClose: true };
const RESET_VIEW = { searchText: '', page: 1, selectedRecordId: null };

/** Identifies a query; data for other queries is not shown. */
const buildEmailRecordsQueryKey = (
  agentsKey: string,
  filter: EmailRecordsFilterState,
  page = 1,
  removedCount = 0,
): string => JSON.stringify([agentsKey, filter, page, removedCount]);

/** State of the sent mails: filter, page, selected mail and unread replies. */
export function useRecords(props: OutreachEmailRecordsPanelProps) {
  const { entry, agentIds, onAgentIdsChange, onUnreadReplyCountChange } = props;
  const agentsKey = agentIds.join();
  const [view, setView] = useRecordsView(entry, agentsKey);
  const { filter, searchText, page, selectedRecordId } = view;
  const updateView = (part: Partial<RecordsView>) => setView((current) => ({ ...current, ...part }));

  // How many mails earlier the page starts (see `setPage`), but never before the first one.
  const removedCount = Math.min(view.removedCount, (page - 1) * PAGE_SIZE);
  const key = buildEmailRecordsQueryKey(agentsKey, filter, page, removedCount);
  const list = useReading(
    ['outreach', 'sent mails', key],
    async () => {
      const response = await loadRecordsPage({ ...filter, agentIds, sort: 'desc' }, page, removedCount);
      return response.error === undefined ? { ...response, data: { ...response.data, key } } : response;
    },
    { ...NO_CACHE, keepPreviousData: true },
  );
  const detail = useReading(
    selectedRecordId === null ? null : ['outreach', 'sent mail', selectedRecordId],
    () => getOutreachEmailRecord(selectedRecordId ?? 0),
    NO_CACHE,
  );
  const replies = useUnreadReplies(list, key, onUnreadReplyCountChange);
  // New replies may have arrived.
  useOnReturn(() => Promise.all([list, detail, replies].map(({ retry }) => retry())));

  const response = loadedData(list)?.key === key ? loadedData(list) : undefined;
  if (view.focusRecordId === 'first unread' && response) {
    const first = response.items.find(({ reply_unread }) => reply_unread);
    setView({ ...view, focusRecordId: first?.record_id ?? null });
  }

  // There may be fewer pages after mails were read elsewhere.
  if (page > 1 && response?.items.length === 0)
    setView({ ...view, page: Math.max(1, Math.min(page - 1, Math.ceil(response.total / PAGE_SIZE))) });

  const applyFilter = (change: Partial<EmailRecordsFilterState>) => {
    const next = { ...filter, ...change };
    updateView({ filter: next, page: 1, selectedRecordId: null });
    // Selecting the same filter again reloads the list.
    if (buildEmailRecordsQueryKey(agentsKey, next) === key) void list.retry();
  };
  const search = () => applyFilter({ q: searchText });
  const searchAfterDelay = useEffectEvent(search);
  useEffect(() => {
    if (searchText === filter.q) return;
    const wait = setTimeout(() => searchAfterDelay(), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [searchText, filter.q]);

  const showUnread = () =>
    updateView({ ...RESET_VIEW, filter: { ...NO_FILTER, status: 'unread' }, focusRecordId: 'first unread' });

  return {
    filter,
    searchText,
    page,
    selectedRecordId,
    focusRecordId: typeof view.focusRecordId === 'number' ? view.focusRecordId : null,
    listKey: key,
    /** Data of the current filter and page; undefined while loading. */
    response,
    /** While `response` is undefined, still the previous data, so that the filter menus keep their options. */
    lastLoadedResponse: loadedData(list),
    failure: response ? null : list.failure,
    retry: list.retry,
    detail,
    /** Unread replies to all mails, whatever the filter; null while unknown. */
    totalUnreadCount: replies.count,
    applyFilter,
    search,
    /** Leaves its reply unread, since the arrow keys also pass over mails that the user does not read. */
    select: (id: number) => updateView({ selectedRecordId: id }),
    selectAndMarkRead: (record: OutreachEmailRecord) => {
      updateView({ selectedRecordId: record.record_id });
      void replies.markRead(record);
    },
    markAllRead: replies.markAllRead,
    setSearchText: (text: string) => updateView({ searchText: text }),
    setPage: (next: number) => {
      // Mails that were read on this page are no longer in the unread list, so the next page starts earlier.
      const passedMails = filter.status === 'unread' && next > page ? (response?.items ?? []) : [];
      const readCount = passedMails.filter(({ reply_unread }) => !reply_unread).length;
      updateView({ page: next, removedCount: removedCount + readCount });
    },
    /** Returns to the list and scrolls to the mail. */
    close: () =>
      setView((current) => ({ ...current, selectedRecordId: null, focusRecordId: current.selectedRecordId })),
    clear: () => {
      updateView({ ...RESET_VIEW, filter: NO_FILTER, focusRecordId: null });
      onAgentIdsChange([]);
    },
    /** Replaces all filters except the assistants. */
    showUnread,
    showUnreadOfAllAgents: () => {
      showUnread();
      onAgentIdsChange([]);
    },
  };
}
export type Records = ReturnType<typeof useRecords>;
