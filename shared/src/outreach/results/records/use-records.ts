import { useEffect, useEffectEvent, useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { useHistoryState } from '@/routing/use-history-state';
import { getOutreachEmailRecord } from '../../calls/results';
import type { OutreachEmailRecord } from '../../model/email-record';
import type { OutreachEmailRecordsPanelProps } from '../../workbench/shell/props';
import type { RecordsEntry } from '../../workbench-url';
import { isEmptyEntry, toFilter, NO_FILTER, type EmailRecordsFilterState } from './filter';
import { PAGE_SIZE, loadRecordsPage } from './read-page';
import { useUnreadReplies } from './use-unread-replies';

const SEARCH_WAIT_MS = 300;
/** Cached data would show read replies as unread again. */
const NO_CACHE = { discardOnClose: true };

interface View {
  entry: RecordsEntry;
  agentsKey: string;
  filter: EmailRecordsFilterState;
  /** Text of the search field; applied to the filter after a delay. */
  searchText: string;
  page: number;
  /** Mails before this page that were read and thus left the unread list. */
  removedCount: number;
  selectedId: number | null;
  /** The mail to scroll to; "first unread" is resolved when the list has loaded. */
  focus: number | 'first unread' | null;
}
const RESET_VIEW = { searchText: '', page: 1, selectedId: null };

/** Identifies a query; data for other queries is not shown. */
const buildEmailRecordsQueryKey = (
  agentsKey: string,
  filter: EmailRecordsFilterState,
  page = 1,
  removedCount = 0,
): string => JSON.stringify([agentsKey, filter, page, removedCount]);
const createViewFromEntry = (entry: RecordsEntry) => {
  const filter = toFilter(entry);
  return {
    filter,
    searchText: filter.q,
    page: 1,
    removedCount: 0,
    selectedId: entry.recordId,
    focus: entry.recordId,
  };
};

/** State of the sent mails: filter, page, selected mail and unread replies. */
export function useRecords(props: OutreachEmailRecordsPanelProps) {
  const { entry, agentIds, onAgentIdsChange, onUnreadReplyCountChange } = props;
  const agentsKey = agentIds.join();
  // Restores the selected mail after a reload: phones may reload the page when the user returns from a mail app.
  const historyState = useHistoryState<{ recordId: number }>('sent mail');
  const [state, setView] = useState<View>(() => {
    const view = { entry, agentsKey, ...createViewFromEntry(entry) };
    return { ...view, selectedId: view.selectedId ?? historyState.read()?.recordId ?? null };
  });
  let view = state;
  if (view.entry !== entry || view.agentsKey !== agentsKey) {
    const hasNewRequest = view.entry !== entry && !isEmptyEntry(entry);
    const focus = view.focus === 'first unread' ? view.focus : null;
    const scopeChange = view.agentsKey !== agentsKey ? { page: 1, selectedId: null, focus } : {};
    view = {
      ...view,
      entry,
      agentsKey,
      ...scopeChange,
      ...(hasNewRequest ? createViewFromEntry(entry) : {}),
    };
    setView(view);
  }
  const { filter, searchText, page, selectedId } = view;
  const updateView = (part: Partial<View>) => setView((current) => ({ ...current, ...part }));
  useEffect(() => {
    if (selectedId === null) return;
    historyState.write({ recordId: selectedId });
    return () => historyState.write(undefined);
  }, [historyState, selectedId]);

  const removedCount = page === 1 ? 0 : view.removedCount;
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
    selectedId === null ? null : ['outreach', 'sent mail', selectedId],
    () => getOutreachEmailRecord(selectedId ?? 0),
    NO_CACHE,
  );
  const replies = useUnreadReplies(list, key, onUnreadReplyCountChange);
  // New replies may have arrived.
  useOnReturn(() => Promise.all([list, detail, replies].map(({ retry }) => retry())));

  const response = loadedData(list)?.key === key ? loadedData(list) : undefined;
  if (view.focus === 'first unread' && response) {
    const first = response.items.find(({ reply_unread }) => reply_unread);
    setView({ ...view, focus: first?.record_id ?? null });
  }

  // There may be fewer pages after mails were read elsewhere.
  if (page > 1 && response?.items.length === 0)
    setView({ ...view, page: Math.max(1, Math.min(page - 1, Math.ceil(response.total / PAGE_SIZE))) });

  const applyFilter = (change: Partial<EmailRecordsFilterState>) => {
    const next = { ...filter, ...change };
    updateView({ filter: next, page: 1, selectedId: null });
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
    updateView({ ...RESET_VIEW, filter: { ...NO_FILTER, status: 'unread' }, focus: 'first unread' });

  return {
    filter,
    searchText,
    page,
    selectedId,
    focus: typeof view.focus === 'number' ? view.focus : null,
    listKey: key,
    /** Data of the current filter and page; undefined while loading. */
    response,
    /** The latest data for the filter menus, also while another filter is loading. */
    choices: loadedData(list),
    failure: response ? null : list.failure,
    retry: list.retry,
    detail,
    unreadCount: replies.count,
    applyFilter,
    search,
    open: (record: OutreachEmailRecord) => {
      updateView({ selectedId: record.record_id });
      void replies.markRead(record);
    },
    markAllRead: replies.markAllRead,
    setSearchText: (text: string) => updateView({ searchText: text }),
    setPage: (next: number) => {
      const isLeaving = filter.status === 'unread' && next > page;
      const read = isLeaving ? (response?.items.filter(({ reply_unread }) => !reply_unread).length ?? 0) : 0;
      updateView({ page: next, removedCount: Math.min(removedCount + read, (next - 1) * PAGE_SIZE) });
    },
    select: (id: number) => updateView({ selectedId: id }),
    /** Returns to the list and scrolls to the mail. */
    close: () => setView((current) => ({ ...current, selectedId: null, focus: current.selectedId })),
    clear: () => {
      updateView({ ...RESET_VIEW, filter: NO_FILTER, focus: null });
      onAgentIdsChange([]);
    },
    showUnread,
    /** Shows the unread replies of all assistants. */
    showAllUnread: () => {
      showUnread();
      onAgentIdsChange([]);
    },
  };
}
export type Records = ReturnType<typeof useRecords>;
