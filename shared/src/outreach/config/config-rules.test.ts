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

it.each([
  ['', 0.5],
  ['.', 0.5],
  ['0', 0.5],
  ['1.', 1],
  ['7.5', 7.5],
  ['30', 24],
  ['1.2.3', 0.5],
])('parses %o as %s hours', (text, hours) => expect(parseDuration(text)).toBe(hours));

it.each([
  [['email'], 'linkedin', ['email', 'linkedin']],
  [['linkedin'], 'email', ['email', 'linkedin']],
  [['email', 'whatsapp'], 'email', ['whatsapp']],
  [['whatsapp'], 'email', ['email']],
])('with %o selected, toggling %s gives %o', (chosen, channel, next) =>
  expect(toggleChannel(chosen, channel)).toEqual(next),
);

it.each([
  [[1, 2], null],
  [[1, 9], [1]],
  [[9], [2]],
  [[], [2]],
])('repairs the selected groups %o to %o', (selected, repaired) => {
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
