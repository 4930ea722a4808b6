import { useEffect, useEffectEvent, useState } from 'react';
import { useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { useHistoryState } from '@/routing/use-history-state';
import { getOutreachEmailRecord } from '../../calls/results';
import type { OutreachEmailRecord } from '../../model/email-record';
import type { OutreachEmailRecordsPanelProps } from '../../workbench/shell/props';
import type { RecordsEntry } from '../../workbench-url';
import { asksForNothing, filterOfEntry, NO_FILTER, type EmailRecordsFilterState } from './filter';
import { PAGE_SIZE, readRecordsPage } from './read-page';
import { useUnreadReplies } from './use-unread-replies';

const SEARCH_WAIT_MS = 300;
/** What is read goes with the panel: an older answer would bring unread replies back. */
const FRESH = { discardOnClose: true };

interface View {
  entry: RecordsEntry;
  scope: string;
  filter: EmailRecordsFilterState;
  /** What the search box shows; the filter follows. */
  typed: string;
  page: number;
  /** So many mails before this page have been read, and are no unread ones any more. */
  left: number;
  selected: number | null;
  /** The mail to bring into view; of the unread ones it is the first, once they are there. */
  focus: number | 'first unread' | null;
}
const ANEW = { typed: '', page: 1, selected: null };

/** Answers to another question are not shown. */
const buildEmailRecordsQueryKey = (
  scope: string,
  filter: EmailRecordsFilterState,
  page = 1,
  left = 0,
): string => JSON.stringify([scope, filter, page, left]);
const opened = (entry: RecordsEntry) => {
  const filter = filterOfEntry(entry);
  return { filter, typed: filter.q, page: 1, left: 0, selected: entry.recordId, focus: entry.recordId };
};

/** The sent mails as the user has narrowed them, the one that is open, and what is unread. */
export function useRecords(props: OutreachEmailRecordsPanelProps) {
  const { entry, agentIds, onAgentIdsChange, onUnreadReplyCountChange } = props;
  const scope = agentIds.join();
  // Customers are answered in another app, and a phone loads the page anew after that.
  const note = useHistoryState<{ recordId: number }>('sent mail');
  const [state, setView] = useState<View>(() => {
    const view = { entry, scope, ...opened(entry) };
    return { ...view, selected: view.selected ?? note.read()?.recordId ?? null };
  });
  let view = state;
  if (view.entry !== entry || view.scope !== scope) {
    const isAsked = view.entry !== entry && !asksForNothing(entry);
    const focus = view.focus === 'first unread' ? view.focus : null;
    const isOther = view.scope !== scope ? { page: 1, selected: null, focus } : {};
    view = { ...view, entry, scope, ...isOther, ...(isAsked ? opened(entry) : {}) };
    setView(view);
  }
  const { filter, typed, page, selected } = view;
  const show = (part: Partial<View>) => setView((now) => ({ ...now, ...part }));
  useEffect(() => {
    if (selected === null) return;
    note.write({ recordId: selected });
    return () => note.write(undefined);
  }, [note, selected]);

  const left = page === 1 ? 0 : view.left;
  const key = buildEmailRecordsQueryKey(scope, filter, page, left);
  const list = useReading(
    ['outreach', 'sent mails', key],
    async () => {
      const response = await readRecordsPage({ ...filter, agentIds, sort: 'desc' }, page, left);
      return response.error === undefined ? { ...response, data: { ...response.data, key } } : response;
    },
    { ...FRESH, keepPreviousData: true },
  );
  const detail = useReading(
    selected === null ? null : ['outreach', 'sent mail', selected],
    () => getOutreachEmailRecord(selected ?? 0),
    FRESH,
  );
  const replies = useUnreadReplies(list, key, onUnreadReplyCountChange);
  // Customers answer overnight.
  useOnReturn(() => Promise.all([list, detail, replies].map(({ retry }) => retry())));

  const response = list.data?.key === key ? list.data : undefined;
  if (view.focus === 'first unread' && response) {
    const first = response.items.find(({ reply_unread }) => reply_unread);
    setView({ ...view, focus: first?.record_id ?? null });
  }

  // What was read elsewhere can leave fewer pages.
  if (page > 1 && response?.items.length === 0)
    setView({ ...view, page: Math.max(1, Math.min(page - 1, Math.ceil(response.total / PAGE_SIZE))) });

  const narrow = (change: Partial<EmailRecordsFilterState>) => {
    const next = { ...filter, ...change };
    show({ filter: next, page: 1, selected: null });
    // The same choice again asks for the newest answer.
    if (buildEmailRecordsQueryKey(scope, next) === key) void list.retry();
  };
  const search = () => narrow({ q: typed });
  const searchLater = useEffectEvent(search);
  useEffect(() => {
    if (typed === filter.q) return;
    const wait = setTimeout(() => searchLater(), SEARCH_WAIT_MS);
    return () => clearTimeout(wait);
  }, [typed, filter.q]);

  const showUnread = () =>
    show({ ...ANEW, filter: { ...NO_FILTER, status: 'unread' }, focus: 'first unread' });

  return {
    filter,
    typed,
    page,
    selected,
    focus: typeof view.focus === 'number' ? view.focus : null,
    listKey: key,
    /** Of the current filter and page alone. */
    response,
    /** Also while another filter is on its way: there must be something to choose from. */
    choices: list.data,
    failure: response ? null : list.failure,
    retry: list.retry,
    detail,
    unreadCount: replies.count,
    narrow,
    search,
    open: (record: OutreachEmailRecord) => {
      show({ selected: record.record_id });
      void replies.markRead(record);
    },
    markAllRead: replies.markAllRead,
    setTyped: (text: string) => show({ typed: text }),
    setPage: (next: number) => {
      const isLeaving = filter.status === 'unread' && next > page;
      const read = isLeaving ? (response?.items.filter(({ reply_unread }) => !reply_unread).length ?? 0) : 0;
      show({ page: next, left: Math.min(left + read, (next - 1) * PAGE_SIZE) });
    },
    select: (id: number) => show({ selected: id }),
    /** Back to the list, where it was left. */
    close: () => setView((now) => ({ ...now, selected: null, focus: now.selected })),
    clear: () => {
      show({ ...ANEW, filter: NO_FILTER, focus: null });
      onAgentIdsChange([]);
    },
    showUnread,
    /** Also those of other assistants. */
    showAllUnread: () => {
      showUnread();
      onAgentIdsChange([]);
    },
  };
}
export type Records = ReturnType<typeof useRecords>;
