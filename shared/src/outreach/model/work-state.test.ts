import { expect, it } from 'vitest';
import type { OutreachAssistant } from './assistant';
import { formatOutreachAssistantWorkStateLabel, resolveOutreachAssistantWorkState } from './work-state';

// 5 March 2025 is a Wednesday; times are those of Shanghai unless a zone is given.
const DAY = '09:00-18:00';
const NIGHT = '22:00 - 6:00';
it.each([
  [{ work_hours: DAY }, '2025-03-05T10:00', '工作中'],
  [{ work_hours: DAY }, '2025-03-05T09:00', '工作中'],
  [{ work_hours: DAY }, '2025-03-05T18:00', '休息中'],
  [{ work_hours: DAY }, '2025-03-09T10:00', '休息中'],
  [{ work_hours: DAY, workdays: [0] }, '2025-03-09T10:00', '工作中'],
  [{ work_hours: DAY, workdays: [] }, '2025-03-05T10:00', '工作中'],
  [{ work_hours: DAY, timezone: 'America/New_York' }, '2025-03-05T22:30', '工作中'],
  [{ work_hours: DAY, timezone: 'Mars/Base' }, '2025-03-05T10:00', '休息中'],
  [{ work_hours: NIGHT }, '2025-03-05T23:30', '工作中'],
  [{ work_hours: NIGHT }, '2025-03-05T00:10', '工作中'],
  [{ work_hours: NIGHT }, '2025-03-05T05:59', '工作中'],
  [{ work_hours: NIGHT }, '2025-03-05T06:00', '休息中'],
  [{ work_hours: NIGHT }, '2025-03-05T21:59', '休息中'],
  [{ work_hours: '09:00-09:00' }, '2025-03-05T08:00', '工作中'],
  [{ work_hours: '09:00-09:00' }, '2025-03-05T23:59', '工作中'],
  [{ work_hours: '09:00-09:00' }, '2025-03-09T09:00', '休息中'],
  [{ work_hours: '9-18' }, '2025-03-05T10:00', '休息中'],
  [{ work_hours: '24:00-25:00' }, '2025-03-05T10:00', '休息中'],
  [{ work_hours: DAY, enabled: null }, '2025-03-05T10:00', '工作中'],
  [{ work_hours: DAY, enabled: false }, '2025-03-05T10:00', '已暂停'],
  [undefined, '2025-03-05T10:00', '休息中'],
])('%j at %s: %s', (schedule, time, label) => {
  const agent = (schedule ? { prompt_slots: { schedule } } : {}) as OutreachAssistant;
  const state = resolveOutreachAssistantWorkState(agent, new Date(`${time}:00+08:00`));
  expect(formatOutreachAssistantWorkStateLabel(state)).toBe(label);
});
