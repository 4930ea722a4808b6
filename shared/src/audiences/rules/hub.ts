import type { AcquisitionAgent } from '@/agents/model/record';
import { formatCount } from '@/platform/format-count';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import { runsByItself } from './card';
import { toCount, toTimestamp } from './values';

type Agents = readonly AcquisitionAgent[];
/** Below 0 when `a` comes first. */
type Order = (a: AcquisitionAgent, b: AcquisitionAgent) => number;

const most =
  (figure: (agent: AcquisitionAgent) => number): Order =>
  (a, b) =>
    figure(b) - figure(a);
const inOrder =
  (...orders: Order[]): Order =>
  (a, b) => {
    for (const order of orders) {
      const difference = order(a, b);
      if (difference) return difference;
    }
    return 0;
  };

const latestCreated = most(({ created_at }) => toTimestamp(created_at));
const compareActiveOrder = inOrder(
  most(({ audience_card }) => Number(audience_card?.is_running === true)),
  most(({ audience_card }) => toCount(audience_card?.today_new_count)),
  most(({ audience_card }) => toTimestamp(audience_card?.latest_run_at)),
  most(({ updated_at }) => toTimestamp(updated_at)),
  latestCreated,
);

export const SORT_OPTIONS = [
  { key: 'active', label: '运行及最近更新优先', order: compareActiveOrder },
  {
    key: 'customers',
    label: '客户数最多',
    order: inOrder(
      most(({ audience_card }) => toCount(audience_card?.customer_count)),
      compareActiveOrder,
    ),
  },
  {
    key: 'created',
    label: '最近创建',
    order: inOrder(
      latestCreated,
      most(({ id }) => id),
    ),
  },
] as const;
export type AudienceSort = (typeof SORT_OPTIONS)[number];

/** Everything that a search looks at, one thing a line. */
const buildSearchHaystack = ({ name, prompt_slots: { icp, seller } = {} }: AcquisitionAgent): string =>
  [name, icp?.countries, seller?.main_products, icp?.company_types?.join(' ')]
    .map(normalizeForSearch)
    .join('\n');

export function findAudiences(agents: Agents, search: string, { order }: AudienceSort): AcquisitionAgent[] {
  const wanted = normalizeForSearch(search);
  return agents.filter((agent) => buildSearchHaystack(agent).includes(wanted)).toSorted(order);
}

const sum = (agents: Agents, count: 'customer_count' | 'today_new_count') =>
  agents.reduce((total, { audience_card }) => total + toCount(audience_card?.[count]), 0);

/** All audiences in one line. */
export function summarizeAudienceHub(agents: Agents): string {
  const totalTodayNew = sum(agents, 'today_new_count');
  const autoRunCount = agents.filter(runsByItself).length;
  return `共 ${agents.length} 个客群 · ${autoRunCount} 个自动找客中 · 累计沉淀 ${formatCount(sum(agents, 'customer_count'))} 家客户${
    totalTodayNew > 0 ? `（今日新发现 +${totalTodayNew}）` : ''
  }`;
}
