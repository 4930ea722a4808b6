import { expect, test } from 'vitest';
import { applyAutofillPreferences, hasUserFilledAutofillFields } from './autofill';
import { agentToCreateRequest, buildDefaultCreateRequest } from './new-agent';
import type { AgentCreateRequest, AgentPromptSlots } from './record';
import { buildAgentRunEstimate } from './run-cost';
import { isAgentFormDirty, withoutSecrets } from './unsaved';
import { validateAgentForm } from './validation';

const complete: AgentPromptSlots = {
  ...buildDefaultCreateRequest().prompt_slots,
  seller: { company_name: '澜策照明', main_products: 'LED 灯具' },
  icp: {
    countries: '德国',
    company_types: ['进口商'],
    headcount_ranges: ['11-50'],
    purchased_products: 'LED',
  },
};
const form = (more: AgentPromptSlots = {}, name = '欧洲买家'): AgentCreateRequest => ({
  ...buildDefaultCreateRequest(),
  name,
  prompt_slots: { ...complete, ...more },
});

test.each<[string, AgentCreateRequest, string[], string | null]>([
  ['a complete form', form(), [], null],
  [
    'without a name the top comes first',
    form({ seller: {} }, ' '),
    ['name', 'seller.company_name', 'seller.main_products'],
    null,
  ],
  ['commas are no markets', form({ icp: { ...complete.icp, countries: '，, ' } }), ['icp.countries'], 'icp'],
  ['a number that nobody offers', form({ run: { target_lead_count: 15 } }), ['run.target_lead_count'], 'icp'],
  ['no contacts wanted, nothing asked about them', form({ contact_policy: { enabled: false } }), [], null],
  [
    'LinkedIn needs no answers about mail',
    form({ contact_policy: { accepted_channels: ['linkedin'] } }),
    [],
    null,
  ],
  [
    'a "no" is an answer, none is not',
    form({ contact_policy: { accepted_channels: ['email'], allow_generic_email: false } }),
    ['contact_policy.email_verification'],
    'contact_policy',
  ],
  [
    'mails of older agents are on, and lack a length that can be chosen',
    form({ email_style: { outreach_target: '样品', tone_notes: '简洁', language: 'en', max_words: 120 } }),
    ['email_style.max_words'],
    'email_style',
  ],
])('%s', (_, given, missing, first) => {
  const { isValid, fieldErrors, firstErrorSection } = validateAgentForm(given);
  expect(Object.keys(fieldErrors)).toEqual(missing);
  expect([isValid, firstErrorSection]).toEqual([!missing.length, first]);
});

test('an older agent opens with markets and a length that the form knows', () => {
  const { prompt_slots } = agentToCreateRequest({
    id: 8,
    name: '北美',
    prompt_slots: { icp: { countries: '美国、加拿大' }, email_style: { max_words: 120 } },
  });
  expect(prompt_slots).toEqual({ icp: { countries: '美国,加拿大' }, email_style: { max_words: 'medium' } });
});

test('a smart fill asks only when it would meet something of the user', () => {
  const fresh = buildDefaultCreateRequest();
  const { contact_policy: _, ...without } = fresh.prompt_slots;
  expect(hasUserFilledAutofillFields(fresh)).toBe(false);
  for (const prompt_slots of [
    { ...fresh.prompt_slots, priority: { ...fresh.prompt_slots.priority, p2: '近一年进口' } },
    { ...fresh.prompt_slots, icp: { company_types: ['进口商'] } },
    without,
  ])
    expect(hasUserFilledAutofillFields({ prompt_slots })).toBe(true);
});

test('filling what is empty keeps every answer, a "no" as well; replacing takes what was found as it is', () => {
  const current: AgentPromptSlots = {
    seller: { company_name: '澜策照明', main_products: ' ' },
    icp: { headcount_ranges: ['1-10'], company_types: [] },
    contact_policy: { allow_generic_email: false },
    autofill_meta: { source_url: 'old.example' },
  };
  const found: AgentPromptSlots = {
    seller: { company_name: '别家', main_products: '纸袋' },
    icp: { headcount_ranges: ['11-50'], company_types: ['进口商'], countries: '美国' },
    contact_policy: { allow_generic_email: true },
    autofill_meta: { source_url: 'new.example' },
  };
  expect(applyAutofillPreferences(current, found, 'fill_empty')).toEqual({
    seller: { company_name: '澜策照明', main_products: '纸袋' },
    icp: { headcount_ranges: ['1-10'], company_types: ['进口商'], countries: '美国' },
    contact_policy: { allow_generic_email: false },
    autofill_meta: { source_url: 'new.example' },
  });
  expect(applyAutofillPreferences(current, found, 'replace')).toBe(found);
});

test.each([
  [{ a: ' x ', b: { d: 1, c: undefined } }, { b: { d: 1 }, a: 'x' }, false],
  [{ a: null }, {}, true],
  [['a', 'b'], ['b', 'a'], true],
])('%o against %o', (now, before, isDirty) => expect(isAgentFormDirty(now, before)).toBe(isDirty));

test.each<[AgentPromptSlots, string]>([
  [{ ...complete, run: { target_lead_count: 10 } }, '每次找 10 家 · 每家 50 小鱼干，合计 500 小鱼干'],
  [
    { ...complete, run: {}, contact_policy: { enabled: false } },
    '每次找 5 家 · 每家 20 小鱼干，合计 100 小鱼干',
  ],
  // As the page of the audiences makes it.
  [{ contact_policy: { enabled: true } }, '每次找 5 家 · 每家 50 小鱼干，合计 250 小鱼干'],
])('a run tells its price', (slots, text) => expect(buildAgentRunEstimate(slots).text).toBe(text));

test('addresses and keys of a group’s robot are left out at any depth, and their channel is off', () => {
  const notification = {
    notify_email: 'lin@lanche.example',
    notify_wecom_enabled: true,
    notify_wecom_webhook_url: 'https://robot.example',
  };
  expect(
    withoutSecrets({ timetable: { notification: { ...notification, notify_wecom_secret: 'k' } } }),
  ).toEqual({
    timetable: { notification: { notify_email: 'lin@lanche.example', notify_wecom_enabled: false } },
  });
});
