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
  /** Undefined if the user cannot edit the groups. */
  onPressManage: (() => void) | undefined;
  onPressAddSeaGroup: (() => void) | undefined;
}

/** State and callbacks that the prospect page provides to the sidebar. */
export interface ProspectNavSnapshot extends PageState {
  seaGroups: Groups['seaGroups'];
  seaGroupsLoading: boolean;
  /** Only set if the groups failed to load. */
  onRetrySeaGroups: Groups['retrySeaGroups'];
  activeSeaGroupId: number | null;
  onSelectSeaGroup: (id: number | null) => void;
  outreachPools: Groups['pools'];
  outreachPoolsLoading: boolean;
  onRetryOutreachPools: Groups['retryPools'];
  /** The outreach assistant whose pool is selected. */
  activeOutreachAgentId: number | null;
  onSelectOutreachPool: (id: number | null) => void;
}

/** Null while the prospect page is closed. */
const navStore = createStore<ProspectNavSnapshot | null>(() => null);
export const useProspectNav = (): ProspectNavSnapshot | null => useStore(navStore);
const publishProspectNav = (next: ProspectNavSnapshot | null): void => navStore.setState(next, true);

/** Publishes the page's groups and filters to the sidebar while the page is open. */
export function usePublishToSidebar(
  groups: Groups,
  { onSelect, ...page }: PageState & { onSelect: Groups['choose'] },
): void {
  const { onShowAll, onPressManage, onPressAddSeaGroup } = page;
  const { chosen } = groups;
  const snapshot = useStableRecord<ProspectNavSnapshot>({
    ...page,
    ...useStableFunctions({
      onShowAll,
      onPressManage,
      onPressAddSeaGroup,
      onSelectSeaGroup: (id: number | null) => onSelect(id === null ? null : { kind: 'sea', id }),
      onSelectOutreachPool: (id: number | null) => onSelect(id === null ? null : { kind: 'pool', id }),
    }),
    seaGroups: groups.seaGroups,
    seaGroupsLoading: groups.areSeaGroupsLoading,
    onRetrySeaGroups: groups.retrySeaGroups,
    activeSeaGroupId: chosen?.kind === 'sea' ? chosen.id : null,
    outreachPools: groups.pools,
    outreachPoolsLoading: groups.arePoolsLoading,
    onRetryOutreachPools: groups.retryPools,
    activeOutreachAgentId: chosen?.kind === 'pool' ? chosen.id : null,
  });
  useEffect(() => publishProspectNav(snapshot), [snapshot]);
  useEffect(() => () => publishProspectNav(null), []);
}
