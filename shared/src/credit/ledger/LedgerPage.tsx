import { useEffect, useRef } from 'react';
import { useAuthContext } from '@/core/auth';
import { loadedData, useReading } from '@/core/reading';
import { EmptyNotice } from '@/design/controls/loading';
import { useNearView } from '@/design/controls/scroll';
import { Loaded } from '@/design/screen';
import { useCreditContext } from '../store';
import { getPointsFlows, type PointsFlow } from './api';
import styles from './credit-detail.module.css';
import { LedgerEntry } from './LedgerEntry';

const PAGE_SIZE = 100;

type EntryKey = string | number | undefined;
/** Entries without number and id are identified by their position. */
const keyOfEntry = ({ flow_no, id }: PointsFlow): EntryKey => flow_no || id || undefined;

/**
 * A page of the ledger. The next one loads when the end of this one is almost visible.
 * @param after the key of the last entry of the previous page
 */
export function LedgerPage({ page, after }: { page: number; after?: EntryKey }) {
  const userId = useAuthContext((state) => state.authData?.userId ?? '');
  const reading = useReading(['credit', 'ledger', page], () => getPointsFlows(userId, page, PAGE_SIZE));
  const { retry } = reading;
  const data = loadedData(reading);
  // The ledger explains the balance, so it refreshes when the balance changes.
  const balanceKey = useCreditContext(({ credit, remainingQuota }) => `${credit} ${remainingQuota}`);
  const lastBalanceKey = useRef(balanceKey);
  useEffect(() => {
    if (lastBalanceKey.current === balanceKey) return;
    lastBalanceKey.current = balanceKey;
    void retry();
  }, [balanceKey, retry]);
  if (data && !data.items.length)
    return page === 1 ? <EmptyNotice text="还没有积分明细，获得和使用的小鱼干会记在这里" /> : null;
  return (
    <Loaded reading={reading} name="积分明细">
      {({ items, total }) => {
        // New entries move older ones to the next page, where they would appear twice.
        const overlapEnd = after === undefined ? -1 : items.findIndex((entry) => keyOfEntry(entry) === after);
        const rows = items.slice(overlapEnd + 1);
        return (
          <>
            <ul className={styles.entries}>
              {rows.map((entry, index) => (
                <LedgerEntry key={keyOfEntry(entry) ?? index} entry={entry} />
              ))}
            </ul>
            {page * PAGE_SIZE < total ? (
              <NextPage page={page + 1} after={items.map(keyOfEntry).at(-1)} />
            ) : null}
          </>
        );
      }}
    </Loaded>
  );
}

function NextPage({ page, after }: { page: number; after: EntryKey }) {
  const marker = useRef<HTMLDivElement>(null);
  const isNear = useNearView(marker);
  return <div ref={marker}>{isNear ? <LedgerPage page={page} after={after} /> : null}</div>;
}
