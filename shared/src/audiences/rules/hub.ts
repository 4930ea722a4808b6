import type { AcquisitionAgent } from '@/agents/model/record';
import { formatCount } from '@/platform/format-count';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import { hasAutoRun } from './card';
import { toCount, toTimestamp } from './values';

type Agents = readonly AcquisitionAgent[];
type Comparator = (a: AcquisitionAgent, b: AcquisitionAgent) => number;

const descending =
  (value: (agent: AcquisitionAgent) => number): Comparator =>
  (a, b) =>
    value(b) - value(a);
/** Uses each further comparator only for ties. */
const chain =
  (...comparators: Comparator[]): Comparator =>
  (a, b) => {
    for (const compare of comparators) {
      const difference = compare(a, b);
      if (difference) return difference;
    }
    return 0;
  };

const latestCreated = descending(({ created_at }) => toTimestamp(created_at));
const compareActiveOrder = chain(
  descending(({ audience_card }) => Number(audience_card?.is_running === true)),
  descending(({ audience_card }) => toCount(audience_card?.today_new_count)),
  descending(({ audience_card }) => toTimestamp(audience_card?.latest_run_at)),
  descending(({ updated_at }) => toTimestamp(updated_at)),
  latestCreated,
);

export const SORT_OPTIONS = [
  { key: 'active', label: '运行及最近更新优先', order: compareActiveOrder },
  {
    key: 'customers',
    label: '客户数最多',
    order: chain(
      descending(({ audience_card }) => toCount(audience_card?.customer_count)),
      compareActiveOrder,
    ),
  },
  {
    key: 'created',
    label: '最近创建',
    order: chain(
      latestCreated,
      descending(({ id }) => id),
    ),
  },
] as const;
export type AudienceSort = (typeof SORT_OPTIONS)[number];

/** The searchable text of an audience, one field per line. */
const buildSearchHaystack = ({ name, prompt_slots: { icp, seller } = {} }: AcquisitionAgent): string =>
  [name, icp?.countries, seller?.main_products, icp?.company_types?.join(' ')]
    .map(normalizeForSearch)
    .join('\n');

export function findAudiences(agents: Agents, search: string, { order }: AudienceSort): AcquisitionAgent[] {
  const query = normalizeForSearch(search);
  return agents.filter((agent) => buildSearchHaystack(agent).includes(query)).toSorted(order);
}

const sum = (agents: Agents, count: 'customer_count' | 'today_new_count') =>
  agents.reduce((total, { audience_card }) => total + toCount(audience_card?.[count]), 0);

/** The line above the cards with the totals of all audiences. */
export function summarizeAudienceHub(agents: Agents): string {
  const totalTodayNew = sum(agents, 'today_new_count');
  const autoRunCount = agents.filter(hasAutoRun).length;
  return `共 ${agents.length} 个客群 · ${autoRunCount} 个自动找客中 · 累计沉淀 ${formatCount(sum(agents, 'customer_count'))} 家客户${
    totalTodayNew > 0 ? `（今日新发现 +${totalTodayNew}）` : ''
  }`;
}
