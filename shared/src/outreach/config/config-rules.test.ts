import { expect, it } from 'vitest';
import { formatWorkdaysSummary } from '../model/workdays';
import { repairSeaGroups, toggleChannel } from '../model/channel-and-group-selection';
import { parseDuration } from './parts/DurationField';
import { normalizeEmailDesignerSteps } from '../model/stored-email-steps';

it.each([
  [[1, 2, 3, 4, 5], '周一至周五'],
  [[5, 4, 3, 2, 1, 1], '周一至周五'],
  [[0, 6], '周六、周日'],
  [[3, 1, 9], '周一、周三'],
  [[0, 1, 2, 3, 4, 5, 6], '每天'],
  [[], '工作日'],
])('formats the days %o as %s', (days, text) => expect(formatWorkdaysSummary(days)).toBe(text));

const MIN_HOURS = 0.5;
const MAX_HOURS = 24;
it.each([
  ['', MIN_HOURS],
  ['.', MIN_HOURS],
  ['0', MIN_HOURS],
  ['1.', 1],
  ['7.5', 7.5],
  ['30', MAX_HOURS],
  ['1.2.3', MIN_HOURS],
])('parses %o as %s hours', (text, hours) => expect(parseDuration(text)).toBe(hours));

it.each([
  ['adds a channel', ['email'], 'linkedin', ['email', 'linkedin']],
  ['keeps email first', ['linkedin'], 'email', ['email', 'linkedin']],
  ['removes a channel', ['email', 'whatsapp'], 'email', ['whatsapp']],
  ['drops unsupported channels when one is added', ['whatsapp'], 'email', ['email']],
])('%s', (_, selected, channel, next) => expect(toggleChannel(selected, channel)).toEqual(next));

it.each([
  ['keeps existing groups', [1, 2], null],
  ['removes a deleted group', [1, 9], [1]],
  ['selects the default group if all were deleted', [9], [2]],
  ['selects the default group if none is selected', [], [2]],
])('%s', (_, selected, repaired) => {
  const groups = [
    { id: 1, name: '欧洲' },
    { id: 2, name: '默认', is_default: true },
  ];
  expect(repairSeaGroups(groups, selected)).toEqual(repaired);
});

it('gives added mails unique ids after a deletion', () => {
  const steps = normalizeEmailDesignerSteps([{ id: 'email-step-1' }, { id: 'email-step-3' }, {}, {}]);
  expect(steps.map(({ id }) => id)).toEqual(['email-step-1', 'email-step-3', 'email-step-4', 'email-step-5']);
});
