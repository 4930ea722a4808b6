import { Mail } from 'lucide-react';
import { useMemo, useRef, useState, type RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { useOnLayout } from '@/design/controls/layout-event';
import { LoadingComponent } from '@/design/controls/loading';
import { ProspectListPaginationBar } from '@/design/controls/pager';
import { useTimeText } from '@/platform/time';
import { dedupeEmailRecords, emailRecordRowKey, groupEmailRecords } from '../../record/groups';
import { formatEmailRecordDayLabel, localDayKey } from '../../record/time';
import { PAGE_SIZE } from '../load-page';
import type { Records } from '../use-records';
import styles from './list.module.css';
import { MailRow } from './MailRow';
import { MarkAllRead } from './MarkAllRead';
import { StatusTabs } from './StatusTabs';
import { useScrollToMail } from './use-scroll-to-mail';

const PAGINATION_COMPACT_WIDTH = 520;

interface EmailRecordsListProps {
  records: Records;
  /** The scroll container of the rows. */
  rowsRef: RefObject<HTMLDivElement | null>;
  /** Mails can be selected with arrow keys, so only one row is a tab stop. */
  hasArrowKeys: boolean;
  isShortViewport: boolean;
}

/** One page of the sent mails, grouped by day. */
export function EmailRecordsList({ records, rowsRef, hasArrowKeys, isShortViewport }: EmailRecordsListProps) {
  const { response, filter, page, selectedRecordId } = records;
  // A mail can come twice if the service's list changes while two of its pages are read.
  const mails = useMemo(() => dedupeEmailRecords(response?.items ?? []), [response?.items]);
  const highlighted = useScrollToMail(rowsRef, records.focusRecordId, mails);
  const tabStop = mails.find(({ record_id }) => record_id === selectedRecordId) ?? mails[0];
  const filteredUnreadCount = response?.unread_reply_count ?? 0;
  const card = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  // Re-renders at midnight, when "today" becomes "yesterday".
  useTimeText(() => localDayKey(new Date()));
  useOnLayout(card, ({ nativeEvent: { layout } }) => setWidth(layout.width));
  return (
    <div ref={card} className={styles.card} data-short={isShortViewport || undefined}>
      <div className={styles.head}>
        <StatusTabs
          status={filter.status}
          counts={response?.status_counts}
          filteredUnreadCount={filteredUnreadCount}
          onStatusChange={(status) => records.applyFilter({ status })}
        />
        <MarkAllRead
          count={records.totalUnreadCount ?? filteredUnreadCount}
          onMarkAllRepliesRead={(count) => void records.markAllRead(count)}
        />
      </div>
      {/* A new key scrolls to the top. */}
      <div ref={rowsRef} key={records.listKey} className={styles.rows}>
        {groupEmailRecords(mails).map(({ date, items }) => (
          <section key={date} aria-label={formatEmailRecordDayLabel(date)}>
            <h3 className={styles.day}>
              {formatEmailRecordDayLabel(date)}
              <span>共 {items.length} 封</span>
            </h3>
            {items.map((record) => (
              <MailRow
                key={emailRecordRowKey(record)}
                record={record}
                isSelected={record.record_id === selectedRecordId}
                isHighlighted={record.record_id === highlighted}
                isTabStop={!hasArrowKeys || record === tabStop}
                onSelect={records.selectAndMarkRead}
              />
            ))}
          </section>
        ))}
        {mails.length ? null : response ? (
          <div className={styles.empty}>
            <Mail size={28} strokeWidth={1.4} aria-hidden />
            <h3>没有发信记录</h3>
            <p>调整筛选条件，或先把客户加入触达池。</p>
            <Button size="small" onClick={records.clear}>
              清除筛选
            </Button>
          </div>
        ) : (
          <LoadingComponent isModal={false} displayText="" />
        )}
      </div>
      {response ? (
        <div className={styles.footer}>
          <ProspectListPaginationBar
            page={page}
            totalPages={Math.max(1, Math.ceil(response.total / PAGE_SIZE))}
            totalCount={response.total}
            forceCompact={width > 0 ? width < PAGINATION_COMPACT_WIDTH : undefined}
            onPageChange={records.setPage}
          />
        </div>
      ) : null}
    </div>
  );
}
