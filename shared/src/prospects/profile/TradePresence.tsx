import { Fact, Facts, Section } from '@/design/screen';
import type { TradePresenceEntry } from '../data/company';
import { formatTradePresenceDateRange, formatTradePresenceUpdatedAt } from '../rules/display';
import styles from './profile.module.css';

/** A summary of customs records by source. */
export function TradePresence({ entries }: { entries: readonly TradePresenceEntry[] | null | undefined }) {
  if (!entries?.length) return null;
  return (
    <div className={styles.divided}>
      <Section title="海关进口摘要">
        <div className={styles.sources}>
          {entries.map(({ data_source, total, start_date, end_date, updated_at }, index) => (
            // Sources are not unique.
            <Facts key={index}>
              <Fact label="数据源">{data_source || '-'}</Fact>
              <Fact label="进口条数">{String(total ?? '-')}</Fact>
              <Fact label="查询区间">{formatTradePresenceDateRange(start_date, end_date)}</Fact>
              <Fact label="更新时间">{formatTradePresenceUpdatedAt(updated_at)}</Fact>
            </Facts>
          ))}
        </div>
      </Section>
    </div>
  );
}
