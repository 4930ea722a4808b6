import { afterAll, beforeAll, describe, expect, it, test, vi } from 'vitest';
import type { ProspectCompany } from '../data/company';
import { collectCountryOptions, countryCodeToEmoji, getCountryDisplayName } from '../data/countries';
import type { ProspectTag } from '../data/tag';
import { collectEmployeeSizeOptions } from '../rules/employee-sizes';
import { applyProspectAdvancedFilter } from './apply';
import { apiFilterCriteriaToFrontend, frontendFilterCriteriaToApi } from './criteria';
import {
  completeFilter,
  EMPTY_PROSPECT_ADVANCED_FILTER as EMPTY,
  isProspectAdvancedFilterActive,
  isSameProspectAdvancedFilter,
  type ProspectAdvancedFilter,
} from './model';
import { buildQuickFilterTagDefaultName } from './name';
import { applyProspectTextSearch } from './search';
import { countCompaniesForQuickFilterTag } from './tag-bar/count-by-tag';

type Filter = Partial<ProspectAdvancedFilter>;
const filterOf = (filter: Filter): ProspectAdvancedFilter => ({ ...EMPTY, ...filter });
const ids = (companies: readonly ProspectCompany[]) => companies.map(({ id }) => id).join('');

beforeAll(() => vi.stubEnv('TZ', 'Asia/Shanghai'));
afterAll(() => void vi.unstubAllEnvs());

const ann = { name: 'Ann Lee', email: 'ann@buyer.example', email_status: 'valid' };
const COMPANIES: ProspectCompany[] = [
  {
    id: 1,
    display_name: 'Hansa Licht GmbH',
    domain: 'hansa.example',
    phone: '+49 40 123-4567',
    country_code: 'DE ',
    industry: 'Lighting, Retail',
    employees: ' 51-200 ',
    priority: 'P1 ',
    key_words: ['LED'],
    tags: [{ id: 5, name: '老客户' }],
    sea_groups: [{ id: 8, name: '欧洲' }],
    key_contact: [ann],
    // It has a contact despite the flag.
    company_empty: true,
    created_at: '2026-03-06T16:30:00',
  },
  {
    id: 2,
    display_name: 'Kiwi & Co',
    country_code: 'nz',
    // The service's placeholder for "none".
    email_addresses: [' ', '-'],
    key_contact: [{ name: 'Bob O’Neil', email: '-', email_status: 'valid', phone: '021 555 0123' }],
    facebook: '-',
    has_background_check: true,
    outreach_return: {},
    created_at: 'soon',
  },
  {
    id: 3,
    location: 'Łódź',
    company_empty: true,
    email_addresses: ['info@three.example'],
    facebook: 'three',
    sea_groups: [],
  },
];

it.each<[Filter, string]>([
  [{ companyNameKeyword: ' LICHT ' }, '1'],
  [{ industryKeyword: 'lighting retail' }, ''],
  [{ countryCodes: ['de', 'nz'] }, '12'],
  [{ employeeSizes: ['51-200'] }, '1'],
  [{ priorities: ['p1', 'p2'] }, '1'],
  [{ tagIds: [4, 5] }, '1'],
  [{ seaGroupIds: [0] }, '23'],
  [{ seaGroupIds: [0, 8] }, '123'],
  [{ contactMining: ['no_contacts'] }, '3'],
  [{ contactMining: ['mined_success'] }, '12'],
  [{ contactChannels: ['email'] }, '13'],
  [{ contactChannels: ['facebook', 'phone'] }, '3'],
  [{ hasVerifiedEmail: true }, '1'],
  [{ backgroundChecks: ['checked'] }, '2'],
  [{ backgroundChecks: ['checked', 'unchecked'] }, '123'],
  [{ outreachReturns: ['not_returned'] }, '13'],
  // In the evening in UTC, on the next day in local time.
  [{ discovered: { from: '2026-03-07', to: '' } }, '1'],
  [{ discovered: { from: '', to: '2026-03-06' } }, ''],
  [{ priorities: ['p1'], countryCodes: ['nz'] }, ''],
])('%j matches the companies %s', (filter, kept) =>
  expect(ids(applyProspectAdvancedFilter(COMPANIES, filterOf(filter)))).toBe(kept),
);

it.each([
  ['licht', '1'],
  ['lodz', '3'],
  ['LÓDŹ', '3'],
  ['新西兰', '2'],
  ['NZ', '2'],
  ['led', '1'],
  ['老客', '1'],
  ['ann@', '1'],
  // Any address at the company's domain.
  ['https://www.hansa.example/de/kontakt', '1'],
  ['zoe@hansa.example', '1'],
  ['0049 (0)40 1234567', '1'],
  ['0401234567', '1'],
  ['+64 21 555-0123', '2'],
  ["o'neil", '2'],
  ['kiwi&co', '2'],
  ['info@three.example', '3'],
  ['hansa。example', '1'],
  // The end of one field and the start of the next one.
  ['gmbhde', ''],
])('the search for %s finds %s', (query, found) =>
  expect(ids(applyProspectTextSearch(COMPANIES, query))).toBe(found),
);

test('a blank search or condition returns the same list', () => {
  expect(applyProspectTextSearch(COMPANIES, '  ')).toBe(COMPANIES);
  expect(applyProspectAdvancedFilter(COMPANIES, filterOf({ industryKeyword: ' ' }))).toBe(COMPANIES);
});

test('a switch alone makes a filter active', () => {
  expect(isProspectAdvancedFilterActive(EMPTY)).toBe(false);
  expect(isProspectAdvancedFilterActive(filterOf({ hasVerifiedEmail: true }))).toBe(true);
});

test('ignores the order of options when comparing filters', () => {
  const one = filterOf({ tagIds: [1, 2] });
  expect(isSameProspectAdvancedFilter(one, filterOf({ tagIds: [2, 1] }))).toBe(true);
  expect(isSameProspectAdvancedFilter(one, filterOf({ tagIds: [2] }))).toBe(false);
  expect(
    isSameProspectAdvancedFilter(one, filterOf({ tagIds: [1, 2], updated: { from: '', to: '2026-03-07' } })),
  ).toBe(false);
});

test('completes a filter stored by another version', () => {
  const stored = {
    countryCodes: ['de'],
    discoveredFrom: '2026-03-07',
    discoveredTo: '',
    updatedTo: '2026-03-09',
  };
  expect(completeFilter(stored)).toEqual(
    filterOf({
      countryCodes: ['de'],
      discovered: { from: '2026-03-07', to: '' },
      updated: { from: '', to: '2026-03-09' },
    }),
  );
});

describe('a saved filter', () => {
  it.each<[unknown, Filter]>([
    [undefined, {}],
    [{ priorities: ['p1', 'P9', null] }, { priorities: ['p1'] }],
    [{ key_contact_statuses: ['HAS_CONTACTS', 'lost'] }, { contactMining: ['mined_success'] }],
    [{ tag_ids: ['3', 4], sea_group_ids: 5 }, { tagIds: [4] }],
    [
      { created_at_from: '2026/03/07', updated_at_to: ' 2026-03-07 ' },
      { updated: { from: '', to: '2026-03-07' } },
    ],
    [{ industries: ['home', ' ', 'garden'] }, { industryKeyword: 'home garden' }],
    [
      { country_codes: [' DE '], contact_channels: ['Email', 'fax'] },
      { countryCodes: ['de'], contactChannels: ['email'] },
    ],
  ])('reads %j', (criteria, filter) =>
    expect(apiFilterCriteriaToFrontend(criteria)).toEqual(filterOf(filter)),
  );

  test('survives saving, except for conditions that cannot be saved', () => {
    const filter = filterOf({
      companyNameKeyword: 'licht',
      priorities: ['p1'],
      seaGroupIds: [0],
      contactMining: ['mined_success', 'not_mined'],
      discovered: { from: '2026-03-07', to: '' },
    });
    const criteria = frontendFilterCriteriaToApi({
      ...filter,
      employeeSizes: ['1-10'],
      hasVerifiedEmail: true,
    });
    expect(criteria).toEqual({
      company_name: 'licht',
      priorities: ['P1'],
      sea_group_ids: [0],
      key_contact_statuses: ['has_contacts', 'not_mined'],
      created_at_from: '2026-03-07',
    });
    expect(isSameProspectAdvancedFilter(apiFilterCriteriaToFrontend(criteria), filter)).toBe(true);
  });

  it.each([
    // Without a condition that this version knows, the filter must not match all companies.
    [{ priorities: ['P9'] }, 0],
    [{ deal_stages: ['won'], company_name: '' }, 0],
    [{ deal_stages: ['won'], country_codes: ['de'] }, 1],
    [{ country_codes: [], company_name: null }, 3],
  ])('with %j matches %i of 3 companies', (filter_criteria, count) => {
    const tag = { id: 1, name: '', filter_criteria } as ProspectTag;
    expect(countCompaniesForQuickFilterTag(COMPANIES, tag)).toBe(count);
  });

  it.each<[Filter, string]>([
    [{ countryCodes: ['de'], priorities: ['p2'] }, '🇩🇪 德国'],
    [{ countryCodes: ['de', 'fr'], priorities: ['p2'] }, '常规跟进'],
    [{ tagIds: [7] }, '筛选标签 7'],
    [{ seaGroupIds: [0] }, '未分组'],
    [{ employeeSizes: ['1-10', '11-50'], industryKeyword: ' 照明 ' }, '照明'],
    [{ outreachReturns: ['returned'] }, '已退回公海'],
    [{ discovered: { from: '2026-03-07', to: '' } }, '发现时间 2026-03-07 ~ 不限'],
    [{ contactChannels: ['email'] }, '快捷筛选'],
  ])('with %j has the default name %s', (filter, name) =>
    expect(buildQuickFilterTagDefaultName(filterOf(filter))).toBe(name),
  );
});

test('offers each valid country of the companies once', () => {
  const companies = ['US ', 'xk', 'usa', 'u1', 'us', '', 'de'].map((country_code, id) => ({
    id,
    country_code,
  }));
  const options = collectCountryOptions(companies).map(({ value, label }) => `${value} ${label}`);
  expect(options.toSorted()).toEqual(['de 德国', 'u1 U1', 'us 美国', 'xk XK']);
});

test('shows unknown countries as their code, with a flag only for two letters', () => {
  expect(['xk', ' usa', null].map(getCountryDisplayName)).toEqual(['XK', 'USA', '']);
  expect(['xk', 'u1', 'usa'].map(countryCodeToEmoji)).toEqual(['🇽🇰', '', '']);
});

test('offers the employee sizes of the companies', () => {
  expect(collectEmployeeSizeOptions(COMPANIES)).toEqual([{ value: '51-200', label: '51-200' }]);
});
