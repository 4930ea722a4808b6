import { useEffect } from 'react';
import { loadedData, useReading } from '@/core/reading';
import { showGlobalErrorNotice } from '@/design/theme';
import type { ProspectCompany } from '../data/company';
import { fetchAllProspectCompanies } from '../data/pages';
import { refreshOnGroupChange, triggerProspectGroupCountsChanged } from '../rules/group-counts';
import { companiesById, type Companies } from '../store/company-lists';
import { useCustomerStore } from '../store/store';
import type { ChosenGroup } from './use-groups';

const NONE: readonly never[] = [];

const isIn = ({ kind, id }: ChosenGroup, { sea_groups, outreach_agent }: ProspectCompany): boolean =>
  kind === 'sea' ? !!sea_groups?.some((group) => group.id === id) : outreach_agent?.id === id;

/** Ids of companies that left the group between two states of the list. */
function findRemovedIds(group: ChosenGroup, previous: Companies, current: Companies): readonly number[] {
  const currentById = companiesById(current);
  const hasLeft = (company: ProspectCompany) => {
    const next = currentById.get(company.id);
    return next && next !== company && isIn(group, company) && !isIn(group, next);
  };
  return previous.filter(hasLeft).map(({ id }) => id);
}

/** The companies of the selected group. */
export function useGroupCompanies(chosen: ChosenGroup | null) {
  const reading = useReading(chosen && ['companies-of-group', chosen.kind, chosen.id], (signal) =>
    fetchAllProspectCompanies(
      {
        lifecycle: 'active',
        ...(chosen?.kind === 'sea' && { sea_group_id: chosen.id }),
        ...(chosen?.kind === 'pool' && { outreach_agent_id: chosen.id }),
      },
      { signal, pageSize: 200 },
    ),
  );
  const { isLoading, failure, retry, change } = reading;
  const data = loadedData(reading);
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
  return {
    /** Undefined while loading, empty after a failure. */
    companies: chosen ? (data ?? (failure ? NONE : undefined)) : undefined,
    isLoading: chosen !== null && isLoading,
    /** Set if they failed to load. */
    retry: hasNoCompanies ? retry : undefined,
    /** Call after companies were moved to the recycle bin. */
    onTrashed(ids: ReadonlySet<number>) {
      change((companies) => companies.filter(({ id }) => !ids.has(id)));
      triggerProspectGroupCountsChanged();
    },
  };
}
export type GroupCompanies = ReturnType<typeof useGroupCompanies>;
