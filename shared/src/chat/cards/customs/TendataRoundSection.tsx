import { memo, useState } from 'react';
import { Spinner } from '@/design/controls/loading';
import styles from './customs.module.css';
import { Pager } from './Pager';
import { getPageRows } from './pages';
import type { TendataRound } from './rounds';
import { TendataTable } from './TendataTable';

interface Props {
  round: TendataRound;
  /** None of the announced records has arrived yet, but they may still. */
  isLoading: boolean;
}

/** Compares the records by id: each new record recreates the lists of all rounds, changed or not. */
const isSame = (
  { round: one, isLoading }: Props,
  { round: other, isLoading: isLoadingNow }: Props,
): boolean =>
  isLoading === isLoadingNow &&
  one.size === other.size &&
  one.records.length === other.records.length &&
  one.records.every(({ id }, index) => id === other.records[index]?.id);

/** The records of one lookup. Returns to the first page when their number changes. */
export const TendataRoundSection = memo(function TendataRoundSection({
  round: { round, size, records },
  isLoading,
}: Props) {
  const [selected, setSelected] = useState({ page: 1, total: records.length });
  const page = selected.total === records.length ? selected.page : 1;
  return (
    <section className={styles.round}>
      <h3>{`第 ${round} 轮：${size} 条${size === 0 ? '，不扣小鱼干' : ''}`}</h3>
      {records.length ? (
        <>
          <TendataTable records={getPageRows(records, page)} />
          <Pager
            total={records.length}
            page={page}
            onPage={(next) => setSelected({ page: next, total: records.length })}
          />
        </>
      ) : isLoading ? (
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
