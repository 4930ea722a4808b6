import { useEffect, useEffectEvent, useState } from 'react';
import { readAtLast } from '@/core/http/lost-answer';
import { useReading } from '@/core/reading';
import { useToast } from '@/design/theme';
import { useOnReturn } from '@/platform/use-on-return';
import { useLatest } from '@/platform/use-latest';
import { useEntryNote } from '@/routing/entry-note';
import {
  getOutreachEmailRecord,
  getOutreachEmailUnreadCount,
  markOutreachEmailRepliesRead,
  type UnreadCount,
} from '../../calls/results';
import type { OutreachEmailRecord } from '../../model/email-record';
import type { OutreachEmailRecordsPanelProps } from '../../workbench/shell/props';
import type { RecordsEntry } from '../../workbench-url';
import { asksForNothing, filterOfEntry, NO_FILTER, type EmailRecordsFilterState } from './filter';
import { readReplies, withoutUnread } from './mark-read';
import { PAGE_SIZE, readRecordsPage } from './read-page';

const SEARCH_WAIT_MS = 300;
/** What is read goes with the panel: an older answer would bring unread replies back. */
const FRESH = { forgets: true };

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
  const toast = useToast();
  const scope = agentIds.join();
  // Customers are answered in another app, and a phone loads the page anew after that.
  const note = useEntryNote<{ recordId: number }>('sent mail');
  const [state, setView] = useState<View>(() => {
    const view = { entry, scope, ...opened(entry) };
    return { ...view, selected: view.selected ?? note.read()?.recordId ?? null };
  });
  let view = state;
  if (view.entry !== entry || view.scope !== scope) {
    const isAsked = view.entry !== entry && !asksForNothing(entry);
    const isOther = view.scope !== scope ? { page: 1, selected: null, focus: null } : {};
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
      const answer = await readRecordsPage({ ...filter, agentIds, sort: 'desc' }, page, left);
      return answer.error === undefined ? { ...answer, data: { ...answer.data, key } } : answer;
    },
    { ...FRESH, keepsPrevious: true },
  );
  const detail = useReading(
    selected === null ? null : ['outreach', 'sent mail', selected],
    () => getOutreachEmailRecord(selected ?? 0),
    FRESH,
  );
  // Nothing on the screen says that nobody could tell: it would look as if no customer had answered.
  const unread = useReading(
    ['outreach', 'unread replies'],
    () => readAtLast(getOutreachEmailUnreadCount),
    FRESH,
  );
  const unreadCount = unread.data?.unread_count ?? null;
  const tellUnread = useEffectEvent(onUnreadReplyCountChange);
  useEffect(() => {
    if (unreadCount !== null) tellUnread(unreadCount);
  }, [unreadCount]);

  // Customers answer overnight.
  useOnReturn(() => Promise.all([list, detail, unread].map(({ retry }) => retry())));

  const answer = list.data?.key === key ? list.data : undefined;
  if (view.focus === 'first unread' && answer) {
    const first = answer.items.find(({ reply_unread }) => reply_unread);
    setView({ ...view, focus: first?.record_id ?? null });
  }

  // What was read elsewhere can leave fewer pages.
  if (page > 1 && answer?.items.length === 0)
    setView({ ...view, page: Math.max(1, Math.min(page - 1, Math.ceil(answer.total / PAGE_SIZE))) });

  const latestKey = useLatest(key);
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

  /** The answer to a change tells the number too, also where it could not be read before. */
  const counted = (count: UnreadCount) => (unread.data ? unread.change(() => count) : void unread.retry());
  const open = (record: OutreachEmailRecord) => {
    show({ selected: record.record_id });
    if (!record.reply_unread) return;
    const isSame = ({ record_id, reply_event_id, reply_unread }: OutreachEmailRecord) =>
      reply_unread && record_id === record.record_id && reply_event_id === record.reply_event_id;
    list.change((shown) => ({ ...shown, ...withoutUnread(shown, [record]) }));
    unread.change(({ unread_count }) => ({ unread_count: Math.max(0, unread_count - 1) }));
    void markOutreachEmailRepliesRead(readReplies([record])).then(({ error, data }) => {
      if (error !== undefined) return;
      counted(data);
      // A list that was read meanwhile did not know it yet.
      list.change((shown) => ({ ...shown, ...withoutUnread(shown, shown.items.filter(isSame).slice(0, 1)) }));
    });
  };
  const markAllRead = async () => {
    // A reply that nobody has been told of yet would never be looked at.
    const latest = await getOutreachEmailUnreadCount();
    const fresh = latest.error === undefined ? latest.data.unread_count - (unreadCount ?? Infinity) : 0;
    if (fresh > 0) {
      for (const { retry } of [list, unread]) void retry();
      return toast.warning(`刚又收到 ${fresh} 封新回复，还没有标为已读，请先看一下`);
    }
    const [before, unreadBefore] = [list.data, unread.data];
    list.change((shown) => ({ ...shown, ...withoutUnread(shown, 'all') }));
    unread.change(() => ({ unread_count: 0 }));
    const { error, data } = await markOutreachEmailRepliesRead({ markAll: true });
    if (error === undefined) return counted(data);
    if (before && latestKey.current === key) list.change(() => before);
    if (unreadBefore) unread.change(() => unreadBefore);
    toast.error('标记已读失败');
  };

  return {
    filter,
    typed,
    page,
    selected,
    focus: typeof view.focus === 'number' ? view.focus : null,
    listKey: key,
    /** Of the current filter and page alone. */
    answer,
    /** Also while another filter is on its way: there must be something to choose from. */
    choices: list.data,
    failure: answer ? null : list.failure,
    retry: list.retry,
    detail,
    unreadCount,
    narrow,
    search,
    open,
    markAllRead,
    setTyped: (text: string) => show({ typed: text }),
    setPage: (next: number) => {
      const isLeaving = filter.status === 'unread' && next > page;
      const read = isLeaving ? (answer?.items.filter(({ reply_unread }) => !reply_unread).length ?? 0) : 0;
      show({ page: next, left: Math.min(left + read, (next - 1) * PAGE_SIZE) });
    },
    select: (id: number) => show({ selected: id }),
    /** Back to the list, where it was left. */
    close: () => setView((now) => ({ ...now, selected: null, focus: now.selected })),
    clear: () => {
      show({ ...ANEW, filter: NO_FILTER, focus: null });
      onAgentIdsChange([]);
    },
    showUnread: () => show({ ...ANEW, filter: { ...NO_FILTER, status: 'unread' }, focus: 'first unread' }),
  };
}
export type Records = ReturnType<typeof useRecords>;
