import { Mail } from 'lucide-react';
import { useRef, useState, type RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { useOnLayout } from '@/design/controls/layout-event';
import { LoadingComponent } from '@/design/controls/loading';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { useTimeText } from '@/platform/time';
import type { OutreachEmailRecord } from '../../../model/email-record';
import { emailRecordRowKey, type EmailRecordDayGroup } from '../../record/groups';
import { formatEmailRecordDayLabel, localDayKey } from '../../record/time';
import styles from './list.module.css';
import { MailRow } from './MailRow';
import { MarkAllRead } from './MarkAllRead';
import { StatusTabs } from './StatusTabs';
import { useScrollToMail } from './use-scroll-to-mail';

const PAGINATION_COMPACT_WIDTH = 520;

interface EmailRecordsListProps {
  groups: readonly EmailRecordDayGroup[];
  total: number;
  page: number;
  pageSize: number;
  loading: boolean;
  /** A new key scrolls to the top. */
  listKey: string;
  status: string;
  /** Missing until the response arrives. */
  statusCounts: Partial<Record<string, number>> | undefined;
  selectedRecordId: number | null;
  onSelect: (record: OutreachEmailRecord) => void;
  onPageChange: (page: number) => void;
  onStatusChange: (status: string) => void;
  onClearFilters: () => void;
  unreadReplyCount: number;
  /** Unread replies regardless of filters; null while unknown. */
  globalUnreadReplyCount: number | null;
  onMarkAllRepliesRead: () => void;
  /** The id of a mail to scroll to. */
  scrollTarget: number | null;
  isShortViewport: boolean;
  /** Mails can be selected with arrow keys, so only one row is a tab stop. */
  hasArrowKeys: boolean;
  /** The scroll container of the rows. */
  rowsRef: RefObject<HTMLDivElement | null>;
}

/** One page of the sent mails, grouped by day. */
export function EmailRecordsList(props: EmailRecordsListProps) {
  const { groups, total, page, pageSize, loading, status, statusCounts, rowsRef } = props;
  const { unreadReplyCount, globalUnreadReplyCount } = props;
  const highlighted = useScrollToMail(rowsRef, props.scrollTarget, groups);
  const records = groups.flatMap(({ items }) => items);
  const tabStop = records.find(({ record_id }) => record_id === props.selectedRecordId) ?? records[0];
  const card = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  // Re-renders at midnight, when "today" becomes "yesterday".
  useTimeText(() => localDayKey(new Date()));
  useOnLayout(card, ({ nativeEvent: { layout } }) => setWidth(layout.width));
  return (
    <div ref={card} className={styles.card} data-short={props.isShortViewport || undefined}>
      <div className={styles.head}>
        <StatusTabs
          status={status}
          counts={statusCounts}
          unreadReplyCount={unreadReplyCount}
          onChange={props.onStatusChange}
        />
        <MarkAllRead
          count={Math.max(0, Math.floor(globalUnreadReplyCount ?? unreadReplyCount))}
          onConfirm={props.onMarkAllRepliesRead}
        />
      </div>
      <div ref={rowsRef} key={props.listKey} className={styles.rows}>
        {groups.map(({ date, items }) => (
          <section key={date} aria-label={formatEmailRecordDayLabel(date)}>
            <h3 className={styles.day}>
              {formatEmailRecordDayLabel(date)}
              <span>共 {items.length} 封</span>
            </h3>
            {items.map((record) => (
              <MailRow
                key={emailRecordRowKey(record)}
                record={record}
                isSelected={record.record_id === props.selectedRecordId}
                isHighlighted={record.record_id === highlighted}
                isTabStop={!props.hasArrowKeys || record === tabStop}
                onSelect={props.onSelect}
              />
            ))}
          </section>
        ))}
        {groups.length ? null : loading ? (
          <LoadingComponent isModal={false} displayText="" />
        ) : (
          <div className={styles.empty}>
            <Mail size={28} strokeWidth={1.4} aria-hidden />
            <h3>没有发信记录</h3>
            <p>调整筛选条件，或先把客户加入触达池。</p>
            <Button size="small" onClick={props.onClearFilters}>
              清除筛选
            </Button>
          </div>
        )}
      </div>
      {statusCounts ? (
        <div className={styles.footer}>
          <ProspectListPaginationBar
            page={page}
            totalPages={Math.max(1, Math.ceil(total / pageSize))}
            totalCount={total}
            loading={loading}
            forceCompact={width > 0 ? width < PAGINATION_COMPACT_WIDTH : undefined}
            onPageChange={props.onPageChange}
          />
        </div>
      ) : null}
    </div>
  );
}
