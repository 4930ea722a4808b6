import { useEffect, useMemo } from 'react';
import { useSteady } from '@/platform/steady';
import type { useGroups } from '../use-groups';
import { publishProspectNav, type ProspectNavSnapshot } from './nav-snapshot';

interface PublishedNav extends Pick<
  ProspectNavSnapshot,
  'allCount' | 'activeFilterTagId' | 'onSelectFilter' | 'onPressManage' | 'onPressAddSeaGroup'
> {
  groups: ReturnType<typeof useGroups>;
}

/** Lets the sidebar show and choose what narrows this page, for as long as it is on show. */
export function usePublishedNav({ groups, allCount, activeFilterTagId, ...given }: PublishedNav): void {
  const { seaGroups, pools, chosen, areSeaGroupsLoading, arePoolsLoading, retrySeaGroups, retryPools } =
    groups;
  const choose = (kind: 'sea' | 'pool') => (id: number | null) =>
    groups.choose(id === null ? null : { kind, id });
  const deeds = useSteady({
    onSelectFilter: given.onSelectFilter,
    onSelectSeaGroup: choose('sea'),
    onSelectOutreachPool: choose('pool'),
    onPressManage: given.onPressManage,
    onPressAddSeaGroup: given.onPressAddSeaGroup,
  });
  const snapshot = useMemo(
    (): ProspectNavSnapshot => ({
      ...deeds,
      allCount,
      activeFilterTagId,
      seaGroups,
      activeSeaGroupId: chosen?.kind === 'sea' ? chosen.id : null,
      seaGroupsLoading: areSeaGroupsLoading,
      onRetrySeaGroups: retrySeaGroups,
      outreachPools: pools,
      activeOutreachAgentId: chosen?.kind === 'pool' ? chosen.id : null,
      outreachPoolsLoading: arePoolsLoading,
      onRetryOutreachPools: retryPools,
    }),
    [
      deeds,
      allCount,
      activeFilterTagId,
      seaGroups,
      pools,
      chosen,
      areSeaGroupsLoading,
      arePoolsLoading,
      retrySeaGroups,
      retryPools,
    ],
  );
  useEffect(() => publishProspectNav(snapshot), [snapshot]);
  useEffect(() => () => publishProspectNav(null), []);
}
