import { useState } from 'react';
import { loadedData, type Reading } from '@/core/reading';
import type { GroupKind, OutreachPoolSuccess, SeaGroupSuccess } from '../grouping/props';
import { useOutreachPools } from '../grouping/use-outreach-pools';
import { useSeaGroups } from '../grouping/use-sea-groups';

/** The selected group or assistant's pool; at most one filters the list. */
export interface ChosenGroup {
  kind: GroupKind;
  id: number;
}
const NONE: readonly never[] = [];

const retryOf = <Data>({ state, retry }: Reading<Data>) => (state === 'failed' ? retry : undefined);

/** The user's groups and pools, and the selected one. */
export function useGroups(member: string | null, initialGroup: ChosenGroup | null = null) {
  const seaGroups = useSeaGroups();
  const pools = useOutreachPools();
  const [chosen, setChosen] = useState(initialGroup);
  // Groups belong to the user, so a colleague's companies are in none of them.
  const isColleague = member !== null;
  const offered = chosen?.kind === 'sea' ? loadedData(seaGroups) : loadedData(pools);
  const isGone = offered !== undefined && !offered.some(({ id }) => id === chosen?.id);
  if (chosen && (isColleague || isGone)) setChosen(null);

  const onJoinedGroup: SeaGroupSuccess = (group) =>
    seaGroups.change((groups) => groups.map((one) => (one.id === group.id ? { ...one, ...group } : one)));
  const onJoinedPool: OutreachPoolSuccess = ({ id }, count) => {
    if (count > 0)
      pools.change((current) =>
        current.map((one) => (one.id === id ? { ...one, memberCount: (one.memberCount ?? 0) + count } : one)),
      );
  };
  return {
    seaGroups: isColleague ? NONE : (loadedData(seaGroups) ?? NONE),
    pools: isColleague ? NONE : (loadedData(pools) ?? NONE),
    areSeaGroupsLoading: !isColleague && seaGroups.isLoading,
    arePoolsLoading: !isColleague && pools.isLoading,
    /** Set if they failed to load. */
    retrySeaGroups: isColleague ? undefined : retryOf(seaGroups),
    retryPools: isColleague ? undefined : retryOf(pools),
    chosen,
    choose: (group: ChosenGroup | null) => setChosen(group),
    onJoinedGroup,
    onJoinedPool,
  };
}
export type Groups = ReturnType<typeof useGroups>;
