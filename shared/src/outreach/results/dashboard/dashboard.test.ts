import { expect, test } from 'vitest';
import { dayDelta, formatDashboardV2Delta } from './format';
import { resolveDashboardLayout } from './layout';
import { buildPeriodDrill, companyPages, companyRange } from './query';
import { chartMax, countAxis, evenXPositions, labelTickIndices, niceRateCap, rateAxis } from './scale';
import { placeTooltip } from './place-tooltip';

test.each([
  ['rate', 0.32, 0.3, '+2.0pp'],
  ['rate', 0.3004, 0.3, '持平'],
  ['rate', 0.28, 0.3, '-2.0pp'],
  ['count', 15, 12, '+3'],
  ['count', 9, 12, '-3'],
  ['count', 12, 12, '持平'],
  ['money', 120, 100, '+20%'],
  ['money', 105, 100, '+5.0%'],
  ['money', 90, 100, '-10%'],
  ['money', 100.04, 100, '持平'],
  ['money', 5, 0, '新增'],
  ['money', 0, 0, '持平'],
])('formats the %s change to %d from %d as %s', (kind, value, previous, text) =>
  expect(formatDashboardV2Delta(kind, value, previous)).toBe(text),
);
test('formats a change in days; empty if unknown', () =>
  expect([null, 0.04, 0.5, -1.2].map(dayDelta)).toEqual([
    '',
    '较上期 持平',
    '较上期 +0.5 天',
    '较上期 -1.2 天',
  ]));

const UNKNOWN_WIDTH = 0;
test.each([
  [500, 1, 1, true],
  [600, 2, 2, true],
  [900, 3, 2, false],
  [1100, 5, 4, false],
  [UNKNOWN_WIDTH, 5, 4, false],
])(
  'a width of %d shows %d figures and %d tasks in a row, and stacks the charts: %s',
  (width, kpiColumns, actionColumns, chartsStacked) =>
    expect(resolveDashboardLayout({ isPhone: false, windowWidth: width, containerWidth: 0 })).toMatchObject({
      kpiColumns,
      actionColumns,
      chartsStacked,
    }),
);

test('figures link to the exact days that they count', () => {
  const days = { kind: 'this_month', start: '2025-03-01', end: '2025-03-31' };
  expect(buildPeriodDrill(days, { status: 'opened' })).toEqual({
    tab: 'email_records',
    period: 'custom',
    start: '2025-03-01',
    end: '2025-03-31',
    status: 'opened',
  });
  expect(buildPeriodDrill({ ...days, kind: 'all' })).toEqual({ tab: 'email_records', period: 'all' });
});
test('pages contain eight companies', () => {
  expect([0, 8, 17].map(companyPages)).toEqual([1, 1, 3]);
  expect([companyRange(3, 20), companyRange(1, 0)]).toEqual([
    '显示 17 - 20 / 共 20 家',
    '显示 0 - 0 / 共 0 家',
  ]);
});

test.each([
  [37, [0, 25, 50]],
  [1, [0, null, 1]],
  [101, [0, 100, 200]],
  [0, [0, null, 1]],
])('the axis for up to %d mails is %j', (most, axis) => expect(countAxis(chartMax([most]))).toEqual(axis));
test.each([
  [0.18, ['0%', '13%', '25%']],
  [0.6, ['0%', '50%', '100%']],
])('the axis for a rate of %d is %j', (most, axis) =>
  expect(rateAxis(niceRateCap([0], [most]))).toEqual(axis),
);
test.each([
  [22, [0, 4, 8, 12, 16, 21]],
  [8, [0, 2, 4, 6, 7]],
  [9, [0, 2, 4, 6, 8]],
  [3, [0, 1, 2]],
  [0, []],
])('selects from %d labels %j', (count, ticks) => expect(labelTickIndices(count)).toEqual(ticks));
test('centres a single point', () =>
  expect([evenXPositions(1, 100, 18), evenXPositions(3, 100, 10)]).toEqual([[50], [10, 50, 90]]));

test('keeps the tooltip inside the chart', () => {
  const chart = { hasTitle: true, rows: 3, width: 520, height: 190 };
  expect(placeTooltip({ ...chart, x: 510, y: 150, placement: 'above' })).toEqual({ left: 368, top: 49 });
  expect(placeTooltip({ ...chart, x: 30, y: 20, placement: 'below' })).toEqual({ left: 4, top: 30 });
});
