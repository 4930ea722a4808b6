import { useMemo } from 'react';
import { copyRows } from '@/design/screen';
import styles from './customs.module.css';
import { NearView } from './NearView';
import { PAGE_SIZE } from './pages';
import { splitTendataRecordsByRound } from './rounds';
import { TendataRoundSection } from './TendataRoundSection';

interface Props {
  /** Customs records as they came. */
  record: readonly unknown[] | null | undefined;
  /** How many of them each lookup brought; without it they are one round. */
  recordSize?: readonly number[] | undefined;
  isRunning?: boolean;
}

/** Customs records, lookup by lookup. */
export function TendataRecordAction({ record, recordSize, isRunning = false }: Props) {
  const rounds = useMemo(() => splitTendataRecordsByRound(record ?? [], recordSize), [record, recordSize]);
  if (!rounds.length) return null;
  return (
    <div className={styles.rounds} onCopy={copyRows}>
      {rounds.map((round) => (
        <NearView key={round.round} height={100 + Math.min(round.records.length, PAGE_SIZE) * 64}>
          <TendataRoundSection round={round} isRunning={isRunning && round.awaitingRecords} />
        </NearView>
      ))}
    </div>
  );
}
