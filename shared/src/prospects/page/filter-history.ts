import { useEffect, useState } from 'react';
import { useIsPhone } from '@/design/theme';
import { useHistoryState } from '@/routing/use-history-state';
import type { TagFilter } from './tag-filter';
import type { ChosenGroup } from './use-groups';

/** Filters of the prospect list. */
interface ListFilters {
  choice: TagFilter;
  search: string;
  group: ChosenGroup | null;
}
const useFilterHistory = () => useHistoryState<ListFilters>('prospects');

/** Returns the filters from before a reload, or on phones from before the user opened a company. */
export function useRestoredFilters(): ListFilters | undefined {
  const history = useFilterHistory();
  return useState(() => history.read())[0];
}

/** Stores the filters in the history entry. Phones always restore them; elsewhere only a reload does. */
export function useSaveFilters({ choice, search, group }: ListFilters): void {
  const isPhone = useIsPhone();
  const history = useFilterHistory();
  useEffect(() => {
    const save = () => history.write({ choice, search, group });
    if (isPhone) return save();
    history.write(undefined);
    window.addEventListener('beforeunload', save);
    return () => window.removeEventListener('beforeunload', save);
  }, [isPhone, history, choice, search, group]);
}
