import { useMemo } from 'react';
import { copyRows } from '@/design/screen';
import styles from './customs.module.css';
import { RenderNearViewport } from './RenderNearViewport';
import { PAGE_SIZE } from './pages';
import { splitTendataRecordsByRound } from './rounds';
import { TendataRoundSection } from './TendataRoundSection';

interface Props {
  /** Raw customs records. */
  record: readonly unknown[] | null | undefined;
  /** Number of records in each lookup. If omitted, all records are one round. */
  recordSize?: readonly number[] | undefined;
  isRunning?: boolean;
}

/** Shows customs records in "rounds": one for each lookup that the assistant made. */
export function TendataRecordAction({ record, recordSize, isRunning = false }: Props) {
  const rounds = useMemo(() => splitTendataRecordsByRound(record ?? [], recordSize), [record, recordSize]);
  if (!rounds.length) return null;
  return (
    <div className={styles.rounds} onCopy={copyRows}>
      {/* The height is an estimate until the round is rendered. */}
      {rounds.map((round) => (
        <RenderNearViewport key={round.round} height={100 + Math.min(round.records.length, PAGE_SIZE) * 64}>
          <TendataRoundSection round={round} isRunning={isRunning && round.awaitingRecords} />
        </RenderNearViewport>
      ))}
    </div>
  );
}
