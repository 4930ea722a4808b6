import { useEffect } from 'react';
import { useReading, type Reading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { listProspectSeaGroups } from '../data/calls/sea-groups';
import type { ProspectSeaGroup } from '../data/sea-group';
import { refreshOnGroupChange } from '../rules/group-counts';

/** The user's groups, shared by all screens and refreshed when they change. */
export function useSeaGroups(): Reading<ProspectSeaGroup[]> {
  const groups = useReading(['sea-groups'], listProspectSeaGroups);
  const { retry } = groups;
  useEffect(() => refreshOnGroupChange(retry), [retry]);
  return groups;
}

/** For dialogs: also shows a notice if loading fails. */
export function useSeaGroupsWithNotice(): Reading<ProspectSeaGroup[]> {
  const groups = useSeaGroups();
  const { failure } = groups;
  useEffect(() => {
    if (failure) showGlobalErrorNotice(failure, { fallback: '加载公海分组失败' });
  }, [failure]);
  return groups;
}
