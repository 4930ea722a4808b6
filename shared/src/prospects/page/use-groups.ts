import { useEffect, useState } from 'react';
import { loadedData, useReading, type Reading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ProspectCompany } from '../data/company';
import { fetchAllProspectCompanies } from '../data/pages';
import type { GroupKind, OutreachPoolSuccess, SeaGroupSuccess } from '../grouping/props';
import { useOutreachPools } from '../grouping/use-outreach-pools';
import { useSeaGroups } from '../grouping/use-sea-groups';
import { refreshOnGroupChange, triggerProspectGroupCountsChanged } from '../rules/group-counts';
import { companiesById, type Companies } from '../store/company-lists';
import { useCustomerStore } from '../store/store';

/** The selected group or assistant's pool; at most one filters the list. */
export interface ChosenGroup {
  kind: GroupKind;
  id: number;
}
const NONE: readonly never[] = [];

const isIn = ({ kind, id }: ChosenGroup, { sea_groups, outreach_agent }: ProspectCompany): boolean =>
  kind === 'sea' ? !!sea_groups?.some((group) => group.id === id) : outreach_agent?.id === id;

const retryOf = <Data>({ state, retry }: Reading<Data>) => (state === 'failed' ? retry : undefined);

/** Ids of companies that left the group between two states of the list. */
function findRemovedIds(group: ChosenGroup, previous: Companies, current: Companies): readonly number[] {
  const currentById = companiesById(current);
  const hasLeft = (company: ProspectCompany) => {
    const next = currentById.get(company.id);
    return next && next !== company && isIn(group, company) && !isIn(group, next);
  };
  return previous.filter(hasLeft).map(({ id }) => id);
}

/** The user's groups and pools, and the companies of the selected one. */
export function useGroups(member: string | null, initialGroup: ChosenGroup | null = null) {
  const seaGroups = useSeaGroups();
  const pools = useOutreachPools();
  const [chosen, setChosen] = useState(initialGroup);
  // Groups belong to the user, so a colleague's companies are in none of them.
  const isColleague = member !== null;
  const offered = chosen?.kind === 'sea' ? loadedData(seaGroups) : loadedData(pools);
  const isGone = offered !== undefined && !offered.some(({ id }) => id === chosen?.id);
  if (chosen && (isColleague || isGone)) setChosen(null);

  const groupReading = useReading(chosen && ['companies-of-group', chosen.kind, chosen.id], (signal) =>
    fetchAllProspectCompanies(
      {
        lifecycle: 'active',
        ...(chosen?.kind === 'sea' && { sea_group_id: chosen.id }),
        ...(chosen?.kind === 'pool' && { outreach_agent_id: chosen.id }),
      },
      { signal, pageSize: 200 },
    ),
  );
  const { isLoading, failure, retry, change } = groupReading;
  const data = loadedData(groupReading);
  useEffect(() => refreshOnGroupChange(retry), [retry]);
  // Reading a large group again takes seconds; until then the next batch action would include companies that left.
  const store = useCustomerStore();
  useEffect(() => {
    if (!chosen) return undefined;
    return store.subscribe(({ companies: now }, { companies: previous }) => {
      const removedIds = now === previous ? NONE : findRemovedIds(chosen, previous, now);
      if (removedIds.length) change((members) => members.filter(({ id }) => !removedIds.includes(id)));
    });
  }, [store, chosen, change]);
  const hasNoCompanies = failure !== null && data === undefined;
  useEffect(() => {
    if (hasNoCompanies) showGlobalErrorNotice(failure, { fallback: '加载分组潜客失败' });
  }, [hasNoCompanies, failure]);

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
    /** Companies of the selected group; undefined while loading, empty after a failure. */
    companies: chosen ? (data ?? (failure ? NONE : undefined)) : undefined,
    isLoading: chosen !== null && isLoading,
    /** Set if the companies failed to load. */
    retry: hasNoCompanies ? retry : undefined,
    onJoinedGroup,
    onJoinedPool,
    /** Call after companies were moved to the recycle bin. */
    onTrashed(ids: ReadonlySet<number>) {
      change((companies) => companies.filter(({ id }) => !ids.has(id)));
      triggerProspectGroupCountsChanged();
    },
  };
}
