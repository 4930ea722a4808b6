import { expect, test } from 'vitest';
import type { AcquisitionAgent } from '@/agents/model/record';
import { findAudiences, SORT_OPTIONS, summarizeAudienceHub } from './hub';

const agents: AcquisitionAgent[] = [
  {
    id: 1,
    name: '甲',
    created_at: '2026-01-02T00:00:00Z',
    schedule_enabled: true,
    schedule_cron: '0 9 * * *',
    audience_card: { customer_count: 9 },
  },
  {
    id: 2,
    name: '乙',
    created_at: '2026-01-02T00:00:00Z',
    audience_card: { latest_run_at: '2026-01-03T00:00:00Z', customer_count: Number.NaN },
    prompt_slots: { seller: { main_products: 'LED灯' }, icp: { countries: '美国、德国' } },
  },
  { id: 3, name: '丙', audience_card: { is_running: true, today_new_count: 2, customer_count: 2 } },
];

test.each([
  ['active', [3, 2, 1]],
  ['customers', [1, 3, 2]],
  ['created', [2, 1, 3]],
])('sorts by "%s"', (key, ids) => {
  const sort = SORT_OPTIONS.find((option) => option.key === key) ?? SORT_OPTIONS[0];
  expect(findAudiences(agents, '', sort).map(({ id }) => id)).toEqual(ids);
});

test('searches names, markets and products, ignoring case; the summary counts all audiences', () => {
  for (const search of ['led', ' 美国 ', '乙'])
    expect(findAudiences(agents, search, SORT_OPTIONS[0]).map(({ id }) => id)).toEqual([2]);
  expect(summarizeAudienceHub(agents)).toBe(
    '共 3 个客群 · 1 个自动找客中 · 累计沉淀 11 家客户（今日新发现 +2）',
  );
});
