import { useEffect, useState } from 'react';
import { useReading } from '@/core/reading';
import { AWAY_MS, onReturn } from '@/platform/on-return';
import { listOrganizationPointsDetails, type LedgerFilter, type OrgPointsDetail } from './api';

const PAGE_SIZE = 20;

interface Known {
  /** What it narrows: everything else begins anew with it. */
  filter: string;
  page: number;
  /** Of the pages before. */
  items: readonly OrgPointsDetail[];
  total: number | undefined;
}

export const keyOfEntry = ({ flow_no, id }: OrgPointsDetail): string | number => flow_no || id;

/** The organisation's ledger as far as it has been read, one page after the other. */
export function useLedger(orgId: number, { user_id, biz_type }: LedgerFilter) {
  const filter = JSON.stringify([orgId, user_id, biz_type]);
  const [state, setState] = useState<Known>({ filter, page: 1, items: [], total: undefined });
  const known = state.filter === filter ? state : { filter, page: 1, items: [], total: undefined };
  const { page } = known;
  const reading = useReading(
    ['team', 'ledger', filter, page],
    () => listOrganizationPointsDetails(orgId, { page, page_size: PAGE_SIZE, user_id, biz_type }),
    { forgets: true },
  );
  const { data, retry } = reading;
  // The figures above are read again, too. Further down the user keeps the place.
  const isAtStart = page === 1;
  useEffect(() => (isAtStart ? onReturn(() => void retry(), AWAY_MS) : undefined), [retry, isAtStart]);

  // New entries push old ones on to the next page, where they would stand a second time.
  const before = new Set(known.items.map(keyOfEntry));
  const items = [...known.items, ...(data?.items ?? []).filter((entry) => !before.has(keyOfEntry(entry)))];
  const total = data?.total ?? known.total;
  return {
    items,
    total,
    failure: reading.failure,
    retry,
    isLoading: reading.isLoading,
    /** The last page has come. */
    isWhole: data !== undefined && (data.items.length === 0 || page * PAGE_SIZE >= data.total),
    page,
    readNext: () => {
      if (data) setState({ filter, page: page + 1, items, total });
    },
  };
}
export type Ledger = ReturnType<typeof useLedger>;
