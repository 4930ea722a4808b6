import { useState } from 'react';
import { useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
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

export const keyOfEntry = ({ flow_no, id }: OrgPointsDetail): string => String(flow_no || id);

/** The organisation's ledger as far as it has been read, one page after the other. */
export function useLedger(orgId: number, { user_id, biz_type }: LedgerFilter) {
  const filter = JSON.stringify([orgId, user_id, biz_type]);
  const [state, setState] = useState<Known>({ filter, page: 1, items: [], total: undefined });
  const known = state.filter === filter ? state : { filter, page: 1, items: [], total: undefined };
  const { page } = known;
  const reading = useReading(
    ['team', 'ledger', filter, page],
    () => listOrganizationPointsDetails(orgId, { page, page_size: PAGE_SIZE, user_id, biz_type }),
    { discardOnClose: true },
  );
  const { data, retry } = reading;
  // The figures above are read again, too. A tall window has more than one page from the start: new entries go before them.
  useOnReturn(async () => {
    if (page > 1) {
      const query = { page: 1, page_size: PAGE_SIZE, user_id, biz_type };
      const answer = await listOrganizationPointsDetails(orgId, query);
      if (answer.error !== undefined) return;
      const first = answer.data;
      setState((now) => {
        if (now.filter !== filter || now.page === 1) return now;
        const old = new Set(now.items.map(keyOfEntry));
        const news = first.items.filter((entry) => !old.has(keyOfEntry(entry)));
        // Between these and the known ones there may be others.
        if (news.length === PAGE_SIZE) return { filter, page: 1, items: [], total: first.total };
        return { ...now, items: [...news, ...now.items] };
      });
    }
    await retry();
  });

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
