import { expect, it } from 'vitest';
import { resolvePlanSummaryLines, splitSummaryByTerms } from './digest-text';
import {
  formatDailySummaryMetricsTitle,
  mergeDailySummaryMetricsWindows,
  resolveDailySummaryMetricsWindow,
} from './digest-window';
import { buildWorkbenchTodayPlanSummary } from './today-plan';

const WEEK = [1, 2, 3, 4, 5];
it.each([
  ['from the last workday, after a weekend', '2025-03-10', WEEK, '近几日进展\n（3-7～3-9）'],
  ['yesterday, in the week', '2025-03-11T08:00:00Z', WEEK, '昨日进展（3-10）'],
  ['the date of the metrics, without a valid workday', '2025-03-10', [9], '昨日进展（3-6）'],
  ['the date of the metrics, for a day that does not exist', '2025-02-30', WEEK, '昨日进展（3-6）'],
])('names the summarized days: %s', (_, digestDate, workdays, title) => {
  const range = resolveDailySummaryMetricsWindow({ digestDate, workdays, metricsDate: '2025-03-06' });
  expect(formatDailySummaryMetricsTitle(range)).toBe(title);
});
it('merges the ranges of all assistants', () => {
  const inputs = [
    { digestDate: '2025-03-11', workdays: WEEK, metricsDate: null },
    { digestDate: '2025-03-10', workdays: WEEK, metricsDate: null },
    { digestDate: null, workdays: WEEK, metricsDate: null },
  ];
  expect(mergeDailySummaryMetricsWindows(inputs)).toEqual({ start: '2025-03-07', end: '2025-03-10' });
  expect(mergeDailySummaryMetricsWindows(inputs.slice(2))).toBeNull();
});

it('emphasises exact company names; of two that match, the first in the list', () => {
  const pieces = splitSummaryByTerms('Acme Corp 与 A.B. (UK) 已回复 AxB.', [
    'Acme',
    'Acme Corp',
    'A.B. (UK)',
  ]);
  expect(pieces.filter(({ isStrong }) => isStrong).map(({ text }) => text)).toEqual(['Acme', 'A.B. (UK)']);
});
it('fits the number of summary lines to the height of the metrics column', () => {
  const layout = {
    compact: false,
    metricsHeight: 400,
    hasFeaturedCard: true,
    otherCardCount: 0,
  };
  expect(resolvePlanSummaryLines(layout)).toBe(11);
  expect(resolvePlanSummaryLines({ ...layout, otherCardCount: 2 })).toBe(4);
  expect(resolvePlanSummaryLines({ ...layout, compact: true })).toBe(4);
});

it('merges the plans of all assistants into one summary', () => {
  const latest = { work_date: '2026-01-02' } as never;
  expect(buildWorkbenchTodayPlanSummary({ agents: [{ agent_id: 1, latest }] })).toBe(latest);
  expect(buildWorkbenchTodayPlanSummary({})).toBeNull();
  const totals = { work_date: '2026-01-01', prospects_touched: 3 };
  const agents = [{ agent_id: 1, latest }, { agent_id: 2 }];
  expect(buildWorkbenchTodayPlanSummary({ work_date: '2026-01-02', totals, agents })).toMatchObject({
    work_date: '2026-01-02',
    yesterday_metrics: { work_date: '2026-01-01', prospects_touched: 3, email: { sent: 0 } },
    today_plan: { sections: [] },
  });
});
