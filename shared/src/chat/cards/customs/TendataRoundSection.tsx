import { memo, useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import styles from './customs.module.css';
import { Pager } from './Pager';
import { heldPage, rowsOf } from './pages';
import type { TendataRound } from './rounds';
import { TendataTable } from './TendataTable';

interface Props {
  round: TendataRound;
  /** The answer is still being written, so announced records may yet come. */
  isRunning: boolean;
}

/** Every record that arrives brings new lists; a round that it leaves as it was is not drawn again. */
const isSame = (
  { round: one, isRunning }: Props,
  { round: other, isRunning: isRunningNow }: Props,
): boolean =>
  isRunning === isRunningNow &&
  one.size === other.size &&
  one.records.length === other.records.length &&
  one.records.every(({ id }, at) => id === other.records[at]?.id);

/** What one lookup has brought. It keeps its page while later lookups come in. */
export const TendataRoundSection = memo(function TendataRoundSection({
  round: { round, size, records, awaitingRecords },
  isRunning,
}: Props) {
  const [place, setPlace] = useState({ page: 1, total: records.length });
  const page = place.total === records.length ? heldPage(records.length, place.page) : 1;
  return (
    <section className={styles.round}>
      <h3>{`第 ${round} 轮：${size} 条${size === 0 ? '，不扣小鱼干' : ''}`}</h3>
      {records.length ? (
        <>
          <TendataTable records={rowsOf(records, page)} />
          <Pager
            total={records.length}
            page={page}
            onPage={(next) => setPlace({ page: next, total: records.length })}
          />
        </>
      ) : awaitingRecords && isRunning ? (
        <p className={styles.waiting} role="status">
          <Spinner size={16} />
          海关数据加载中...
        </p>
      ) : (
        <p className={styles.waiting}>暂无海关数据</p>
      )}
    </section>
  );
}, isSame);
