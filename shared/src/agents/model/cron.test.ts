import { expect, test } from 'vitest';
import { agentScheduleDraftToCron, cronToAgentScheduleDraft, type AgentScheduleDraft } from './cron';

const draft = (more: Partial<AgentScheduleDraft>): AgentScheduleDraft => ({
  frequency: 'daily',
  time: '09:00',
  weekdays: [1],
  dayOfMonth: 1,
  ...more,
});

test.each<[cron: string, read: Partial<AgentScheduleDraft> | string]>([
  ['  0   9 * * * ', {}],
  ['30 08 * * 5,1,1', { frequency: 'weekly', time: '08:30', weekdays: [1, 5] }],
  // Sunday is 0 in cron, but 7 in the form.
  ['0 9 * * 6,0', { frequency: 'weekly', weekdays: [6, 7] }],
  ['0 9 15 * *', { frequency: 'monthly', dayOfMonth: 15 }],
  [' ', 'Cron expression cannot be empty'],
  ['0 9 * * * *', 'Cron expression must have 5 fields, got 6'],
  ['0 9 * 2 *', 'Monthly cron month field must be "*", got "2"'],
  ['*/5 9 * * *', 'Unsupported cron minute: "*/5"'],
  ['60 24 * * *', 'Minute must be between 0 and 59, got 60'],
  ['0 9 32 * *', 'Day of month must be between 1 and 31, got 32'],
  ['0 9 * * 7', 'Cron day-of-week must be between 0 and 6, got 7'],
  ['0 9 * * 1-5', 'Unsupported cron day-of-week: "1-5"'],
  ['0 9 * * ,', 'Cron day-of-week field cannot be empty'],
  ['0 9 1 * 1', 'Unsupported cron pattern: dom="1", dow="1". Expected daily, weekly, or monthly schedule.'],
])('parses "%s"', (cron, read) => {
  if (typeof read === 'string') expect(() => cronToAgentScheduleDraft(cron)).toThrow(read);
  else expect(cronToAgentScheduleDraft(cron)).toEqual(draft(read));
});

test.each<[Partial<AgentScheduleDraft>, string | Error]>([
  [{ frequency: 'weekly', time: '9:5', weekdays: [7, 1, 1] }, '5 9 * * 1,0'],
  [{ frequency: 'monthly', dayOfMonth: 15 }, '0 9 15 * *'],
  [{ time: '24:60' }, new Error('Hour must be between 0 and 23, got 24')],
  [{ time: '0900' }, new Error('Invalid time format: "0900"')],
  [{ frequency: 'weekly', weekdays: [] }, new Error('At least one weekday is required for weekly schedule')],
  [
    { frequency: 'weekly', weekdays: [8] },
    new Error('Weekday must be between 1 (Monday) and 7 (Sunday), got 8'),
  ],
])('formats %o', (fields, cron) => {
  if (cron instanceof Error) expect(() => agentScheduleDraftToCron(draft(fields))).toThrow(cron.message);
  else expect(agentScheduleDraftToCron(draft(fields))).toBe(cron);
});
