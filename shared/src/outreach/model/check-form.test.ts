import { expect, test } from 'vitest';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { validateOutreachForm, type OutreachFormValidationOptions } from './check-form';
import { buildDefaultOutreachForm } from './default-form';
import type { OutreachForm } from './form';
import { resolveOutreachFieldSectionKey, resolveOutreachFirstFieldError } from './form-fields';

const filled = deepPatch(buildDefaultOutreachForm(), {
  name: 'Luna',
  prompt_slots: {
    email: { signature: '<p>Luna</p>' },
    prospect: { sea_group_ids: [3], target_profile_description: '五金进口商' },
    schedule: { email_account_id: 5 },
  },
});
const check = (change: DeepPartial<OutreachForm>, options?: OutreachFormValidationOptions) =>
  validateOutreachForm(deepPatch(filled, change), options).fieldErrors;
const schedule = (fields: DeepPartial<OutreachForm['prompt_slots']['schedule']>) => ({
  prompt_slots: { schedule: fields },
});
const templates = (...texts: string[]): DeepPartial<OutreachForm> => {
  const [step] = filled.prompt_slots.email.email_designer.steps;
  const steps = texts.map((source_template) => ({ ...step!, source_template }));
  return {
    prompt_slots: { email: { signature: '', email_designer: { authoring_mode: 'template', steps } } },
  };
};

test.each<[string, DeepPartial<OutreachForm>, OutreachFormValidationOptions, Record<string, string>]>([
  ['nothing missing', {}, { validEmailAccountIds: [5] }, {}],
  ['a name of blanks', { name: ' ' }, {}, { name: '请填写助手名称' }],
  [
    'a mailbox that has expired',
    {},
    { validEmailAccountIds: [] },
    { 'schedule.email_account_id': '邮箱账号不可用，请重新连接' },
  ],
  ['no mailbox in the short form', schedule({ email_account_id: null }), { v2Minimal: true }, {}],
  [
    'an unavailable account that another assistant uses',
    schedule({ channels: ['linkedin'], linkedin_account_id: 7 }),
    { validLinkedinAccountIds: [], occupiedLinkedinAccountAgents: new Map([[7, 'Mara']]) },
    { 'schedule.linkedin_account_id': '该LinkedIn已被智能体「Mara」使用，请更换其它账号' },
  ],
  [
    'its own account',
    schedule({ channels: ['linkedin'], linkedin_account_id: 7 }),
    { originalLinkedinAccountId: 7, occupiedLinkedinAccountAgents: new Map([[7, 'Luna']]) },
    {},
  ],
  [
    'templates, one of them empty HTML; no signature required',
    templates('Subject: Hi', '<p> </p>'),
    {},
    { 'email.email_designer.steps.1.source_template': '请填写第 2 封邮件模板' },
  ],
  [
    'more companies than the membership allows',
    {},
    { poolCapacityLimit: 30, poolTierLabel: '标准版' },
    { 'schedule.pool_capacity': '最大同时触达数不能超过当前会员等级（标准版）上限 30 家' },
  ],
  [
    'a capacity above the limit that was saved before',
    {},
    { poolCapacityLimit: 30, poolCapacityOriginal: 50 },
    {},
  ],
  [
    'emptied fields',
    schedule({ pool_capacity: null, workdays: [], work_hours: '9:00-25:00', channels: [] }),
    {},
    {
      'schedule.channels': '请至少选择一种触达渠道',
      'schedule.pool_capacity': '请填写最大同时触达数',
      'schedule.workdays': '请至少选择一个工作日',
      'schedule.work_hours': '请填写有效的工作时间',
    },
  ],
])('validates a form with %s', (_, change, options, errors) =>
  expect(check(change, options)).toEqual(errors),
);

const first = (fields: string[]) =>
  resolveOutreachFirstFieldError({ fieldErrors: Object.fromEntries(fields.map((field) => [field, '!'])) })
    ?.field;

test('sorts errors by screen position, with mails between profile and signature', () => {
  const errors = [
    'schedule.work_hours',
    'email.signature',
    ...[10, 2].map((n) => `email.email_designer.steps.${n}.x`),
  ];
  expect(first(errors)).toBe('email.email_designer.steps.2.x');
  expect(first([...errors, 'name', 'unknown'])).toBe('name');
  expect(first([])).toBeUndefined();
});

test.each([
  ['schedule.work_hours', 'schedule'],
  ['email.signature', 'content'],
  ['email.email_designer.steps.2.x', 'content'],
  ['name', null],
])('the field %s is in the section %s', (field, section) =>
  expect(resolveOutreachFieldSectionKey(field)).toBe(section),
);
