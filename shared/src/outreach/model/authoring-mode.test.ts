import { expect, test } from 'vitest';
import {
  convertOutreachEmailStepsToAuthoringMode,
  resolveOutreachEmailAuthoringMode,
  resolveTemplateModeEntrySteps,
} from './authoring-mode';
import {
  buildDefaultOutreachEmailSteps,
  buildUnconfiguredTemplateEmailSteps,
  DEFAULT_EMAIL_CONSTRAINTS,
} from './email-sequence';

const templateStep = (source_template: string) => ({
  ...buildUnconfiguredTemplateEmailSteps()[0]!,
  source_template,
});

test.each([
  ['the stored mode', { authoring_mode: ' Template ', steps: [{ notes: 'x' }] }, 'template'],
  ['templates only', { steps: [{ source_template: 'Hi' }, {}] }, 'template'],
  ['templates and points', [{ source_template: 'Hi' }, { constraints: ['x'] }], 'points'],
  ['a blank template', [{ source_template: ' ' }], 'points'],
  ['nothing', null, 'points'],
])('resolves the authoring mode from %s', (_, designer, mode) =>
  expect(resolveOutreachEmailAuthoringMode(designer)).toBe(mode),
);

test('switching to templates keeps existing templates, else starts with one empty mail', () => {
  const [first, ...others] = buildDefaultOutreachEmailSteps();
  expect(resolveTemplateModeEntrySteps([first!, ...others])).toMatchObject([
    { title: '第 1 封', content_points: [] },
  ]);
  const mixed = resolveTemplateModeEntrySteps([{ ...first!, source_template: '\n\n  Hi\n' }, ...others]);
  expect(mixed.map(({ source_template }) => source_template)).toEqual(['Hi', undefined, undefined]);
  expect(mixed[0]?.content_points).toEqual(first?.content_points);
});

test('a template becomes at most four points with default constraints; existing notes prevent that', () => {
  const mail = templateStep('Subject: Hi\n\n1\n  a\n\n\n2\n\n3\n\n4\n\n5');
  const [points, unchanged] = convertOutreachEmailStepsToAuthoringMode(
    [mail, { ...mail, notes: 'x' }],
    'points',
  );
  expect(points).toMatchObject({
    content_points: ['1 a', '2', '3', '4'],
    constraints: DEFAULT_EMAIL_CONSTRAINTS,
  });
  expect(points?.source_template).toBe(mail.source_template);
  expect(unchanged?.content_points).toEqual([]);
});

test('an HTML template becomes points without markup', () => {
  const mail = templateStep(
    'Subject: Hi\n\n<p>Dear {name},</p><p></p><p>We <strong>make</strong> R&amp;D<br>lamps.</p>',
  );
  const [points] = convertOutreachEmailStepsToAuthoringMode([mail], 'points');
  expect(points?.content_points).toEqual(['Dear {name},', 'We make R&D lamps.']);
});
