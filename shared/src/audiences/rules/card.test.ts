/*
 * Pins the texts and statuses that a card derives from an agent record. Tables cover schedules and
 * statuses, and a last test covers the shortened conditions.
 */
import { expect, test } from 'vitest';
import type { AcquisitionAgent } from '@/agents/model/record';
import { chipsOf, formatAudienceScheduleText, resolveAudienceCardStatus } from './card';

const agent: AcquisitionAgent = { id: 1, name: '' };
const daily = { schedule_enabled: true, schedule_cron: '0 9 * * *' };

// Days that are not recognized leave only the time, as with 1-3. Without a fixed time the text
// just says that automatic runs are on, and an empty schedule gives the bare name.
test.each([
  ['0 9 * * *', '每天 09:00 自动找客'],
  ['30 8 * * 1-5', '工作日 08:30 自动找客'],
  ['30 8 * * 1,2,3,4,5', '工作日 08:30 自动找客'],
  ['0 9 * * 1,3,5', '每周一、周三、周五 09:00 自动找客'],
  // Sunday is 0 or 7; repeated days are kept.
  ['0 21 * * 0,7', '每周日、周日 21:00 自动找客'],
  ['0 9 * * 1-3', '09:00 自动找客'],
  ['0 9 1 * *', '09:00 自动找客'],
  ['*/10 * * * *', '已开启自动找客'],
  ['0 9', '已开启自动找客'],
  ['', '自动找客'],
])('formats the schedule "%s" as "%s"', (schedule_cron, text) => {
  expect(formatAudienceScheduleText({ schedule_enabled: true, schedule_cron })).toBe(text);
});

const running = { is_running: true, running_target_count: 10 };
// The rows also fix the precedence: a current run wins over a daily schedule, and an enabled but
// empty schedule does not count as automatic.
test.each<[text: string, agent: Partial<AcquisitionAgent>]>([
  ['running 找客中 3/10', { ...daily, audience_card: { ...running, running_found_count: 3 } }],
  ['running 找客中 0/10', { audience_card: running }],
  ['running 找客中', { audience_card: { is_running: true } }],
  ['auto 自动找客', daily],
  ['pending 待首跑', { schedule_enabled: true, schedule_cron: '' }],
  ['manual 手动维护', { audience_card: { latest_run_at: '2026-03-07T09:05:00Z' } }],
  ['manual 手动维护', { audience_card: { customer_count: 4 } }],
])('shows the status "%s"', (expected, more) => {
  const { status, text } = resolveAudienceCardStatus({ ...agent, ...more });
  expect(`${status} ${text}`).toBe(expected);
});

test('shortens conditions, whatever separators they use', () => {
  const prompt_slots = { icp: { countries: '美国、德国,日本' }, seller: { main_products: 'A/B' } };
  // Three countries give two names and +1 for the third; of two products, one is shown and one
  // counted.
  expect(chipsOf({ ...agent, prompt_slots })).toEqual(['美国 · 德国 +1', 'A +1']);
  expect(chipsOf(agent)).toEqual([]);
});
