import { readUtc } from '@/platform/time/normalize-utc';
import { onceFor } from '@/platform/once-for';
import type { ProspectCompany } from '../data/company';
import { getPriorityRank } from './priority';

export const COMPANY_LIST_SORT_OPTIONS = [
  { value: 'priority_desc', label: '跟进等级高到低' },
  { value: 'priority_asc', label: '跟进等级低到高' },
  { value: 'discover_desc', label: '发现时间从新到旧' },
  { value: 'discover_asc', label: '发现时间从旧到新' },
] as const;
export type CompanyListSortMode = (typeof COMPANY_LIST_SORT_OPTIONS)[number]['value'];

const parseCreatedAt = (time: string | null | undefined): number => readUtc(time)?.getTime() ?? Number.NaN;

type Compare = (a: ProspectCompany, b: ProspectCompany) => number;

/** Cached per record, because lists are sorted again after every change. */
const foundAt = onceFor(({ created_at }: ProspectCompany) => parseCreatedAt(created_at));

/**
 * Companies without a time come last in both directions. A search adds many at the same time: their ids keep them in order
 * when the list is loaded again.
 */
const compareByDiscoverTime =
  (direction: 1 | -1): Compare =>
  (a, b) => {
    const [first, second] = [foundAt(a), foundAt(b)];
    const missing = Number(Number.isNaN(first)) - Number(Number.isNaN(second));
    return missing || (Number.isNaN(first) ? 0 : direction * (first - second || a.id - b.id));
  };
const compareByDiscoverTimeDesc = compareByDiscoverTime(-1);

/** Ranks start with the highest priority, so ascending ranks are `1`. */
const byPriority =
  (direction: 1 | -1): Compare =>
  (a, b) =>
    direction * (getPriorityRank(a.priority) - getPriorityRank(b.priority)) ||
    compareByDiscoverTimeDesc(a, b);

const ORDERS: Readonly<Record<CompanyListSortMode, Compare>> = {
  priority_desc: byPriority(1),
  priority_asc: byPriority(-1),
  discover_desc: compareByDiscoverTimeDesc,
  discover_asc: compareByDiscoverTime(1),
};

const sortedBy = onceFor(
  (_: readonly ProspectCompany[]) => new Map<CompanyListSortMode, readonly ProspectCompany[]>(),
);

/** Sorts a list; results are cached per list and mode, so that reopening a screen is fast. */
export function sortCompaniesByMode(
  companies: readonly ProspectCompany[],
  mode: CompanyListSortMode,
): readonly ProspectCompany[] {
  const sortedByMode = sortedBy(companies);
  const sorted = sortedByMode.get(mode) ?? companies.toSorted(ORDERS[mode]);
  sortedByMode.set(mode, sorted);
  return sorted;
}
