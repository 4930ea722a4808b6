import { expect, it } from 'vitest';
import { exampleStep } from '../example-members';
import { selectPoolCardPlanSteps } from './card-steps';
import { localDateKey } from './local-date';
import { resolveLastSentBadge, resolveStepEmailTrackingBadge, resolveStepTimeLabel } from './step-labels';

const now = new Date('2026-12-21T02:00:00Z');
const due = '2026-12-21T01:30:00Z';
const tomorrow = '2026-12-22T01:30:00Z';

it.each([
  [{ scheduled_at: tomorrow }, '将于 12-22 09:30（北京时间）发送 · 待批准'],
  [{ scheduled_at: due, status: 'PENDING' }, '原定于 12-21 09:30（北京时间）发送'],
  [{ scheduled_at: due, status: 'PENDING', send_immediately: true }, '即将立即发送'],
  [{ status: 'SUCCESS', executed_at: due }, '已于 12-21 09:30（北京时间）发送'],
  [{ status: 'DONE', executed_at: null }, null],
  [{ status: 'failed', executed_at: due }, null],
  [{ scheduled_at: 'soon' }, null],
])('labels when a step runs: %o', (fields, label) => {
  expect(resolveStepTimeLabel(exampleStep('one', fields), { now })).toBe(label);
});
it("uses the plan's time zone", () => {
  const step = exampleStep('one', { scheduled_at: tomorrow });
  const timezone = 'America/New_York';
  expect(resolveStepTimeLabel(step, { now, timezone, compact: true })).toBe(
    '将于 12-21 20:30（当地时间）发送',
  );
});

it.each([
  [null, '首次给该联系人发信（此前未发过信）', 'first'],
  [59, /刚刚发出/, 'recent'],
  [59 * 60 + 59, /仅过去 59 分钟/, 'recent'],
  [61 * 60, /仅过去 1 小时 1 分钟/, 'recent'],
  [24 * 3600, /已过去 1 天）/, 'normal'],
  [51 * 3600, /已过去 2 天 3 小时/, 'normal'],
])('labels when the contact last got a mail: %s s ago', (seconds, label, tone) => {
  const time = seconds === null ? null : new Date(now.getTime() - seconds * 1000).toISOString();
  expect(resolveLastSentBadge(time, now)).toEqual({ label: expect.stringMatching(label), tone });
});

it.each([
  [{ status: 'COMPLETED', email_status: 'opened', open_count: 1 }, '已打开'],
  [{ status: 'COMPLETED', email_status: 'opened', open_count: 3 }, '已打开 3 次'],
  [{ status: 'COMPLETED', email_status: '' }, '未打开'],
  [{ status: 'FAILED' }, '发送失败'],
  [{ status: 'PENDING' }, undefined],
  [{ status: 'COMPLETED', action: 'linkedin.like_post' }, undefined],
])('labels the delivery state of a mail: %o', (fields, label) => {
  expect(resolveStepEmailTrackingBadge(exampleStep('one', fields))?.label).toBe(label);
});

const on = (step_key: string, day: string, status = 'PENDING') =>
  exampleStep(step_key, { status, scheduled_at: `2026-12-${day}T04:00:00Z` });
it.each([
  ['today', [on('a', '21'), on('b', '23')], 'a', false],
  ['steps awaiting approval on any day', [on('a', '22'), on('b', '30', 'AWAITING_APPROVAL')], 'b', false],
  ['otherwise the next day', [on('c', '25'), on('b', '23'), on('a', '23'), on('x', '18')], 'ba', true],
  [
    'otherwise the last day, latest first',
    [
      on('a', '15', 'DONE'),
      on('b', '18', 'DONE'),
      exampleStep('c', { status: 'DONE', scheduled_at: '2026-12-18T06:00:00Z' }),
    ],
    'cb',
    true,
  ],
  [
    'otherwise the first step',
    [
      exampleStep('a', { status: 'PENDING', scheduled_at: '' }),
      exampleStep('b', { status: 'PENDING', scheduled_at: '' }),
    ],
    'a',
    true,
  ],
  ['no cancelled steps', [on('a', '21', 'canceled')], '', false],
])('shows %s', (_, allSteps, keys, isFallback) => {
  const { visibleSteps, showingFallbackNearest } = selectPoolCardPlanSteps({ allSteps, now });
  expect(visibleSteps.map(({ step_key }) => step_key).join('')).toBe(keys);
  expect(showingFallbackNearest).toBe(isFallback);
});
it.each([
  ['an approved step of another day', on('b', '30'), 2],
  ['a cancelled step, without counting it', on('b', '21', 'cancelled'), 1],
])('keeps %s visible after the decision', (_, decided, totalCount) => {
  const steps = selectPoolCardPlanSteps({ allSteps: [on('a', '21'), decided], actedStepKeys: ['b'], now });
  expect(steps).toMatchObject({ visibleSteps: [{ step_key: 'a' }, { step_key: 'b' }], totalCount });
});
it("assigns days in the plan's time zone, or in the device's if the zone is unknown", () => {
  expect(localDateKey('2026-12-21T17:00:00Z', 'Asia/Shanghai')).toBe('2026-12-22');
  expect(localDateKey('2026-12-21T12:00:00Z', 'Mars/Olympus')).toBe('2026-12-21');
});
