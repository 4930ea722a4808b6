import { useEffect, useState } from 'react';
import { useReading, type Reading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ProspectCompany } from '../data/company';
import { fetchAllProspectCompanies } from '../data/pages';
import type { OutreachPoolSuccess, SeaGroupSuccess } from '../grouping/props';
import { useOutreachPools } from '../grouping/use-outreach-pools';
import { useSeaGroups } from '../grouping/use-sea-groups';
import { refreshOnGroupChange, triggerProspectGroupCountsChanged } from '../rules/group-counts';
import { companiesById, type Companies } from '../store/by-id';
import { useCustomerStore } from '../store/store';

/** A group of the user's, or the companies that an assistant works on. One at most narrows the list. */
export interface ChosenGroup {
  kind: 'sea' | 'pool';
  id: number;
}
const NONE: readonly never[] = [];

const isIn = ({ kind, id }: ChosenGroup, { sea_groups, outreach_agent }: ProspectCompany): boolean =>
  kind === 'sea' ? !!sea_groups?.some((group) => group.id === id) : outreach_agent?.id === id;

const retryOf = ({ data, failure, retry }: Pick<Reading<unknown>, 'data' | 'failure' | 'retry'>) =>
  failure !== null && data === undefined ? retry : undefined;

/** The ids of those that were in the group and no longer are. */
function whoLeft(group: ChosenGroup, then: Companies, now: Companies): readonly number[] {
  const known = companiesById(now);
  const hasLeft = (company: ProspectCompany) => {
    const next = known.get(company.id);
    return next && next !== company && isIn(group, company) && !isIn(group, next);
  };
  return then.filter(hasLeft).map(({ id }) => id);
}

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
  useEffect(() => refreshOnGroupChange(retry), [retry]);
  // Thousands take seconds to be read again: meanwhile the next batch would meet those that have just left.
  const store = useCustomerStore();
  useEffect(() => {
    if (!chosen) return undefined;
    return store.subscribe(({ companies: now }, { companies: then }) => {
      const left = now === then ? NONE : whoLeft(chosen, then, now);
      if (left.length) change((members) => members.filter(({ id }) => !left.includes(id)));
    });
  }, [store, chosen, change]);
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
