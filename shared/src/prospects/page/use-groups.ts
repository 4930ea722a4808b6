import { useEffect, useState } from 'react';
import { useReading, type Reading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import { fetchAllProspectCompanies } from '../data/pages';
import type { OutreachPoolSuccess, SeaGroupSuccess } from '../grouping/props';
import { useOutreachPools } from '../grouping/use-outreach-pools';
import { useSeaGroups } from '../grouping/use-sea-groups';
import { readAfterGroupChange, triggerProspectGroupCountsChanged } from '../rules/group-counts';

/** A group of the user's, or the companies that an assistant works on. One at most narrows the list. */
export interface ChosenGroup {
  kind: 'sea' | 'pool';
  id: number;
}
const NONE: readonly never[] = [];
const retryOf = ({ data, failure, retry }: Pick<Reading<unknown>, 'data' | 'failure' | 'retry'>) =>
  failure !== null && data === undefined ? retry : undefined;

/** The groups and pools to choose from, and the companies of the one that is chosen. */
export function useGroups(member: string | null, before: ChosenGroup | null = null) {
  const seaGroups = useSeaGroups();
  const pools = useOutreachPools();
  const [chosen, setChosen] = useState(before);
  // They are the user's own: another member's companies are in none of them.
  const isOthers = member !== null;
  const offered = chosen?.kind === 'sea' ? seaGroups.data : pools.data;
  const isGone = offered !== undefined && !offered.some(({ id }) => id === chosen?.id);
  if (chosen && (isOthers || isGone)) setChosen(null);

  const ofChosen = useReading(chosen && ['companies-of-group', chosen.kind, chosen.id], (signal) =>
    fetchAllProspectCompanies(
      {
        lifecycle: 'active',
        ...(chosen?.kind === 'sea' && { sea_group_id: chosen.id }),
        ...(chosen?.kind === 'pool' && { outreach_agent_id: chosen.id }),
      },
      { signal, pageSize: 200 },
    ),
  );
  const { data, isLoading, failure, retry, change } = ofChosen;
  useEffect(() => readAfterGroupChange(retry), [retry]);
  const isUnknown = failure !== null && data === undefined;
  useEffect(() => {
    if (isUnknown) showGlobalErrorNotice(failure, { fallback: '加载分组潜客失败' });
  }, [isUnknown, failure]);

  const onJoinedGroup: SeaGroupSuccess = (group) =>
    seaGroups.change((groups) => groups.map((one) => (one.id === group.id ? { ...one, ...group } : one)));
  const onJoinedPool: OutreachPoolSuccess = ({ id }, count) => {
    if (count > 0)
      pools.change((known) =>
        known.map((one) => (one.id === id ? { ...one, memberCount: (one.memberCount ?? 0) + count } : one)),
      );
  };
  return {
    seaGroups: isOthers ? NONE : (seaGroups.data ?? NONE),
    pools: isOthers ? NONE : (pools.data ?? NONE),
    areSeaGroupsLoading: !isOthers && seaGroups.isLoading,
    arePoolsLoading: !isOthers && pools.isLoading,
    /** There when nothing is known of them because they could not be read. */
    retrySeaGroups: isOthers ? undefined : retryOf(seaGroups),
    retryPools: isOthers ? undefined : retryOf(pools),
    chosen,
    choose: (group: ChosenGroup | null) => setChosen(group),
    /** Of the chosen one; nothing while they are on their way, none when they could not be read. */
    companies: chosen ? (data ?? (failure ? NONE : undefined)) : undefined,
    isLoading: chosen !== null && isLoading,
    /** Could not be read at all; this reads them again. */
    retry: isUnknown ? retry : undefined,
    onJoinedGroup,
    onJoinedPool,
    /** After companies went into the recycle bin or came back. */
    onMoved(gone: ReadonlySet<number>) {
      change((companies) => companies.filter(({ id }) => !gone.has(id)));
      triggerProspectGroupCountsChanged();
    },
  };
}
