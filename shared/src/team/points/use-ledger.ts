import { useState } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { useOnReturn } from '@/platform/use-on-return';
import { listOrganizationPointsDetails, type LedgerFilter, type OrgPointsDetail } from './api';

const PAGE_SIZE = 20;

interface LedgerState {
  /** The filter of these entries; another filter starts from the first page. */
  filter: string;
  page: number;
  /** The entries of the previous pages. */
  items: readonly OrgPointsDetail[];
  total: number | undefined;
}

export const keyOfEntry = ({ flow_no, id }: OrgPointsDetail): string => String(flow_no || id);

/** The organisation's ledger, loaded page by page. */
export function useLedger(orgId: number, { user_id, biz_type }: LedgerFilter) {
  const filter = JSON.stringify([orgId, user_id, biz_type]);
  const [state, setState] = useState<LedgerState>({ filter, page: 1, items: [], total: undefined });
  const current = state.filter === filter ? state : { filter, page: 1, items: [], total: undefined };
  const { page } = current;
  const reading = useReading(
    ['team', 'ledger', filter, page],
    () => listOrganizationPointsDetails(orgId, { page, page_size: PAGE_SIZE, user_id, biz_type }),
    { discardOnClose: true },
  );
  const { retry } = reading;
  const data = loadedData(reading);
  // Refreshes on return, like the summary above. If several pages are loaded, new entries are inserted before them.
  useOnReturn(async () => {
    if (page > 1) {
      const query = { page: 1, page_size: PAGE_SIZE, user_id, biz_type };
      const response = await listOrganizationPointsDetails(orgId, query);
      if (response.error !== undefined) return;
      const first = response.data;
      setState((latest) => {
        if (latest.filter !== filter || latest.page === 1) return latest;
        const loadedKeys = new Set(latest.items.map(keyOfEntry));
        const newEntries = first.items.filter((entry) => !loadedKeys.has(keyOfEntry(entry)));
        // With a full page of new entries there may be a gap, so loading starts again.
        if (newEntries.length === PAGE_SIZE) return { filter, page: 1, items: [], total: first.total };
        return { ...latest, items: [...newEntries, ...latest.items] };
      });
    }
    await retry();
  });

  // New entries move older ones to the next page, where they would appear twice.
  const loadedKeys = new Set(current.items.map(keyOfEntry));
  const items = [
    ...current.items,
    ...(data?.items ?? []).filter((entry) => !loadedKeys.has(keyOfEntry(entry))),
  ];
  const total = data?.total ?? current.total;
  return {
    items,
    total,
    failure: reading.failure,
    retry,
    isLoading: reading.isLoading,
    /** Whether the last page is loaded. */
    isComplete: data !== undefined && (data.items.length === 0 || page * PAGE_SIZE >= data.total),
    page,
    loadNext: () => {
      if (data) setState({ filter, page: page + 1, items, total });
    },
  };
}
export type Ledger = ReturnType<typeof useLedger>;
