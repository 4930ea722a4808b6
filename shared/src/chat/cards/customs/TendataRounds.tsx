import { useMemo } from 'react';
import { copyRows } from '@/design/screen';
import styles from './customs.module.css';
import { RenderNearViewport } from './RenderNearViewport';
import { PAGE_SIZE } from './pages';
import { splitTendataRecordsByRound } from './rounds';
import { TendataRoundSection } from './TendataRoundSection';

interface Props {
  /** Raw customs records. */
  records: readonly unknown[];
  /** Number of records in each lookup. If omitted, all records are one round. */
  sizes?: readonly number[] | undefined;
  /** Announced records may still arrive. */
  isRunning?: boolean;
}

/** Shows customs records in "rounds": one for each lookup that the assistant made. */
export function TendataRounds({ records, sizes, isRunning = false }: Props) {
  const rounds = useMemo(() => splitTendataRecordsByRound(records, sizes), [records, sizes]);
  if (!rounds.length) return null;
  return (
    <div className={styles.rounds} onCopy={copyRows}>
      {/* An estimate: 100 px for the headings, 64 px for each row. */}
      {rounds.map((round) => (
        <RenderNearViewport key={round.round} height={100 + Math.min(round.records.length, PAGE_SIZE) * 64}>
          <TendataRoundSection round={round} isLoading={isRunning && round.awaitingRecords} />
        </RenderNearViewport>
      ))}
    </div>
  );
}
