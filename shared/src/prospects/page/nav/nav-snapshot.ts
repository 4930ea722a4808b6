import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import { useStableFunctions, useStableRecord } from '@/platform/stable';
import type { Groups } from '../use-groups';

interface PageState {
  /** The number of all prospects; null until counted. */
  allCount: number | null;
  /** No group, tag or saved filter is selected. */
  isAllShown: boolean;
  onShowAll: () => void;
  onSelect: Groups['choose'];
  /** Undefined if the user cannot edit the groups. */
  onManage: (() => void) | undefined;
  onAdd: (() => void) | undefined;
}

/** State and callbacks that the prospect page provides to the sidebar. */
export interface ProspectNavSnapshot
  extends
    PageState,
    Pick<
      Groups,
      | 'seaGroups'
      | 'areSeaGroupsLoading'
      | 'retrySeaGroups'
      | 'pools'
      | 'arePoolsLoading'
      | 'retryPools'
      | 'chosen'
    > {}

/** Null while the prospect page is closed. */
const navStore = createStore<ProspectNavSnapshot | null>(() => null);
export const useProspectNav = (): ProspectNavSnapshot | null => useStore(navStore);

/** Publishes the page's groups and filters to the sidebar while the page is open. */
export function usePublishToSidebar(groups: Groups, page: PageState): void {
  const { onShowAll, onSelect, onManage, onAdd } = page;
  const snapshot = useStableRecord<ProspectNavSnapshot>({
    ...page,
    ...useStableFunctions({ onShowAll, onSelect, onManage, onAdd }),
    seaGroups: groups.seaGroups,
    areSeaGroupsLoading: groups.areSeaGroupsLoading,
    retrySeaGroups: groups.retrySeaGroups,
    pools: groups.pools,
    arePoolsLoading: groups.arePoolsLoading,
    retryPools: groups.retryPools,
    chosen: groups.chosen,
  });
  useEffect(() => navStore.setState(snapshot, true), [snapshot]);
  useEffect(() => () => navStore.setState(null, true), []);
}
