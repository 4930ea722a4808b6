import { useEffect, useState } from 'react';
import { useIsPhone } from '@/design/theme';
import { useHistoryState } from '@/routing/use-history-state';
import { completeFilter } from '../filter/model';
import type { TagFilter } from './tag-filter';
import type { ChosenGroup } from './use-groups';

/** Filters of the prospect list. */
interface ListFilters {
  choice: TagFilter;
  search: string;
  group: ChosenGroup | null;
}
/** The filters with the start time of the page that stored them, which tells whether it was reloaded since. */
type StoredFilters = ListFilters & { pageStart: number };
const useFilterHistory = () => useHistoryState<StoredFilters>('prospects');

/** Returns the filters from before a reload, or on phones from before the user opened a company. */
export function useRestoredFilters(): ListFilters | undefined {
  const isPhone = useIsPhone();
  const history = useFilterHistory();
  const [restored] = useState(() => {
    const stored = history.read();
    const isReloaded = stored?.pageStart !== performance.timeOrigin;
    if (!stored || !(isPhone || isReloaded)) return undefined;
    const { choice } = stored;
    return { ...stored, choice: { ...choice, filter: completeFilter(choice.filter) } };
  });
  return restored;
}

/** Stores the filters in the history entry at each change: what is stored as late as "beforeunload" can get lost. */
export function useSaveFilters({ choice, search, group }: ListFilters): void {
  const history = useFilterHistory();
  useEffect(
    () => history.write({ choice, search, group, pageStart: performance.timeOrigin }),
    [history, choice, search, group],
  );
}
