import { useEffect } from 'react';
import { useStableFunctions, useStableRecord } from '@/platform/stable';
import type { useGroups } from '../use-groups';
import { publishProspectNav, type ProspectNavSnapshot } from './nav-snapshot';

interface PublishedNav extends Pick<
  ProspectNavSnapshot,
  'allCount' | 'activeFilterTagId' | 'onSelectFilter' | 'onPressManage' | 'onPressAddSeaGroup'
> {
  groups: ReturnType<typeof useGroups>;
}

/** Publishes the page's groups and filters to the sidebar while the page is open. */
export function usePublishToSidebar({ groups, ...filterProps }: PublishedNav): void {
  const { chosen } = groups;
  const choose = (kind: 'sea' | 'pool') => (id: number | null) =>
    groups.choose(id === null ? null : { kind, id });
  const callbacks = useStableFunctions({
    onSelectFilter: filterProps.onSelectFilter,
    onSelectSeaGroup: choose('sea'),
    onSelectOutreachPool: choose('pool'),
    onPressManage: filterProps.onPressManage,
    onPressAddSeaGroup: filterProps.onPressAddSeaGroup,
  });
  const snapshot = useStableRecord<ProspectNavSnapshot>({
    ...callbacks,
    allCount: filterProps.allCount,
    activeFilterTagId: filterProps.activeFilterTagId,
    seaGroups: groups.seaGroups,
    activeSeaGroupId: chosen?.kind === 'sea' ? chosen.id : null,
    seaGroupsLoading: groups.areSeaGroupsLoading,
    onRetrySeaGroups: groups.retrySeaGroups,
    outreachPools: groups.pools,
    activeOutreachAgentId: chosen?.kind === 'pool' ? chosen.id : null,
    outreachPoolsLoading: groups.arePoolsLoading,
    onRetryOutreachPools: groups.retryPools,
  });
  useEffect(() => publishProspectNav(snapshot), [snapshot]);
  useEffect(() => () => publishProspectNav(null), []);
}
