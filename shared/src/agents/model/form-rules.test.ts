import { expect, test } from 'vitest';
import { applyAutofillPreferences, hasUserFilledAutofillFields } from './smart-fill';
import { agentToForm, buildDefaultCreateRequest } from './agent-form';
import type { AgentCreateRequest, AgentPromptSlots } from './record';
import { buildAgentRunEstimate } from './run-cost';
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
    'a missing name, which is in no section, comes first',
    form({ seller: {} }, ' '),
    ['name', 'seller.company_name', 'seller.main_products'],
    null,
  ],
  [
    'commas alone are no markets',
    form({ icp: { ...complete.icp, countries: '，, ' } }),
    ['icp.countries'],
    'icp',
  ],
  [
    'a number of companies that is not offered',
    form({ run: { target_lead_count: 15 } }),
    ['run.target_lead_count'],
    'icp',
  ],
  [
    'contact fields are optional without the contact search',
    form({ contact_policy: { enabled: false } }),
    [],
    null,
  ],
  [
    'mail fields are optional for LinkedIn only',
    form({ contact_policy: { accepted_channels: ['linkedin'] } }),
    [],
    null,
  ],
  [
    'false is a value, undefined is not',
    form({ contact_policy: { accepted_channels: ['email'], allow_generic_email: false } }),
    ['contact_policy.email_verification'],
    'contact_policy',
  ],
  [
    'an older agent has mails on, with an invalid length',
    form({ email_style: { outreach_target: '样品', tone_notes: '简洁', language: 'en', max_words: 120 } }),
    ['email_style.max_words'],
    'email_style',
  ],
])('%s', (_, given, invalidFields, firstInvalidSection) => {
  const { isValid, fieldErrors, firstErrorSection } = validateAgentForm(given);
  expect(Object.keys(fieldErrors)).toEqual(invalidFields);
  expect([isValid, firstErrorSection]).toEqual([!invalidFields.length, firstInvalidSection]);
});

test('normalizes the markets and mail length of an older agent', () => {
  const { prompt_slots } = agentToForm({
    id: 8,
    name: '北美',
    prompt_slots: { icp: { countries: '美国、加拿大' }, email_style: { max_words: 120 } },
  });
  expect(prompt_slots).toMatchObject({
    icp: { countries: '美国,加拿大' },
    email_style: { max_words: 'medium' },
  });
});

test.each<[string, AgentPromptSlots, boolean]>([
  ['an unchanged form', {}, false],
  ['a changed priority', { priority: { p2: '近一年进口' } }, true],
  ['a filled field', { icp: { company_types: ['进口商'] } }, true],
  ['a removed default', { contact_policy: {} }, true],
])('a smart fill asks only if the form has user input: %s', (_, changes, asks) => {
  const prompt_slots = { ...buildDefaultCreateRequest().prompt_slots, ...changes };
  expect(hasUserFilledAutofillFields({ prompt_slots })).toBe(asks);
});

test('"fill_empty" keeps all values, even false; "replace" uses the result unchanged', () => {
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

test.each<[AgentPromptSlots, string]>([
  [{ ...complete, run: { target_lead_count: 10 } }, '每次找 10 家 · 每家 50 小鱼干，合计 500 小鱼干'],
  [
    { ...complete, run: {}, contact_policy: { enabled: false } },
    '每次找 5 家 · 每家 20 小鱼干，合计 100 小鱼干',
  ],
  // As created by the audience page.
  [{ contact_policy: { enabled: true } }, '每次找 5 家 · 每家 50 小鱼干，合计 250 小鱼干'],
])('estimates the price of a run', (slots, text) => expect(buildAgentRunEstimate(slots).text).toBe(text));
