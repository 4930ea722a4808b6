import { expect, it } from 'vitest';
import type { OutreachAssistant } from './assistant';
import { formatOutreachAssistantWorkStateLabel, resolveOutreachAssistantWorkState } from './work-state';

// Times are those of Shanghai, the default zone.
const WEDNESDAY = '2025-03-05';
const SUNDAY = '2025-03-09';
const DAY = { work_hours: '09:00-18:00' };
const NIGHT = { work_hours: '22:00 - 6:00' };
const ALL_DAY = { work_hours: '09:00-09:00' };
it.each([
  ['within the hours', DAY, WEDNESDAY, '10:00', '工作中'],
  ['the start belongs to them', DAY, WEDNESDAY, '09:00', '工作中'],
  ['the end does not', DAY, WEDNESDAY, '18:00', '休息中'],
  ['weekends are free', DAY, SUNDAY, '10:00', '休息中'],
  ['unless chosen as workdays', { ...DAY, workdays: [0] }, SUNDAY, '10:00', '工作中'],
  ['no chosen workdays: Monday to Friday', { ...DAY, workdays: [] }, WEDNESDAY, '10:00', '工作中'],
  ['09:30 in New York', { ...DAY, timezone: 'America/New_York' }, WEDNESDAY, '22:30', '工作中'],
  ['unknown time zone', { ...DAY, timezone: 'Mars/Base' }, WEDNESDAY, '10:00', '休息中'],
  ['overnight, before midnight', NIGHT, WEDNESDAY, '23:30', '工作中'],
  ['overnight, after midnight', NIGHT, WEDNESDAY, '00:10', '工作中'],
  ['overnight, last minute', NIGHT, WEDNESDAY, '05:59', '工作中'],
  ['overnight, end', NIGHT, WEDNESDAY, '06:00', '休息中'],
  ['overnight, before the start', NIGHT, WEDNESDAY, '21:59', '休息中'],
  ['equal times mean the whole day', ALL_DAY, WEDNESDAY, '08:00', '工作中'],
  ['until midnight', ALL_DAY, WEDNESDAY, '23:59', '工作中'],
  ['but only on workdays', ALL_DAY, SUNDAY, '09:00', '休息中'],
  ['hours without minutes are invalid', { work_hours: '9-18' }, WEDNESDAY, '10:00', '休息中'],
  ['hours after midnight are invalid', { work_hours: '24:00-25:00' }, WEDNESDAY, '10:00', '休息中'],
  ['not paused by default', { ...DAY, enabled: null }, WEDNESDAY, '10:00', '工作中'],
  ['paused', { ...DAY, enabled: false }, WEDNESDAY, '10:00', '已暂停'],
  ['no schedule', undefined, WEDNESDAY, '10:00', '休息中'],
])('%s: %j on %s at %s is %s', (_rule, schedule, day, time, label) => {
  const agent = (schedule ? { prompt_slots: { schedule } } : {}) as OutreachAssistant;
  const state = resolveOutreachAssistantWorkState(agent, new Date(`${day}T${time}:00+08:00`));
  expect(formatOutreachAssistantWorkStateLabel(state)).toBe(label);
});
