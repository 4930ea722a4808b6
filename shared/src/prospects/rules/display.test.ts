import { expect, it, test } from 'vitest';
import type { ProspectCompany } from '../data/company';
import { normalizeCompanyKeyContact, normalizeCompanyKeyContactList } from '../data/key-contact';
import {
  contactChannelBadges,
  prospectCardEmailStats,
  sortKeyContactsByChannelRichness,
} from './contact-badges';
import {
  getTradePresenceCardSummary,
  formatTradePresenceDateRange,
  resolveCompanyGroupLabel,
  resolveCompanyWebsiteDisplay,
} from './display';
import { mergeOutreachPoolIntoCompanies, mergeSeaGroupIntoCompanies } from './memberships';

const valid = { email: 'a@b.c', email_status: 'valid' };

it.each([
  [
    { ...valid, whatsapp: '1', phone: '2', linkedin: 'x' },
    ['email-verified', 'whatsapp', 'phone', 'linkedin'],
  ],
  [{ email: 'a@b.c', whatsapp: '1', whatsapp_status: 'invalid' }, ['whatsapp', 'email']],
  [{ ...valid, email_status: 'invalid', phone: '-', linkedin: ' ' }, []],
  [{ email: '-', whatsapp_status: ' Valid' }, ['whatsapp']],
])('the contact %j has the channels %j', (contact, kinds) =>
  expect(
    contactChannelBadges(normalizeCompanyKeyContact({ name: 'Ann', ...contact })).map(({ kind }) => kind),
  ).toEqual(kinds),
);

test('sorts contacts by channels and counts every address', () => {
  const people = normalizeCompanyKeyContactList([
    { name: 'A', phone: '1', linkedin: 'x', email: '-' },
    { name: 'B', whatsapp: '1', ...valid, email_status: 'invalid' },
    { name: 'C', phone: '1', email: 'a@b.c' },
  ]);
  expect(sortKeyContactsByChannelRichness(people).map(({ name }) => name)).toEqual(['B', 'A', 'C']);
  expect(prospectCardEmailStats(people, ['a@b.c', '-'])).toEqual({ emailCount: 3, verifiedEmailCount: 0 });
});

it.each([
  [' UNREACHABLE', ' b.c ', { label: 'b.c', href: 'https://b.c', unreachable: true }],
  ['unreachable', null, { label: '-', unreachable: true }],
  ['http://www.b.c', 'b.c', { label: 'http://www.b.c', href: 'http://www.b.c', unreachable: false }],
  [null, 'b.c', { label: 'b.c', href: 'https://b.c', unreachable: false }],
  ['', '', { label: '-', unreachable: false }],
])('displays the website %s with the domain %s', (site, domain, shown) =>
  expect(resolveCompanyWebsiteDisplay(site, domain)).toEqual(shown),
);

it.each<[Partial<ProspectCompany>, string, boolean]>([
  [{ outreach_agent: { id: 1, name: ' Luna ' }, sea_groups: [{ id: 1, name: '欧洲' }] }, 'Luna', true],
  [
    {
      outreach_agent: { id: 1, name: ' ' },
      sea_groups: [
        { id: 7, name: '七' },
        { id: 3, name: '三', sort_order: 0 },
      ],
    },
    '三',
    true,
  ],
  [{ sea_groups: [{ id: 1, name: ' ' }] }, '未分组', false],
])('%j is shown in the group %s', (company, label, grouped) =>
  expect(resolveCompanyGroupLabel({ id: 1, ...company })).toEqual({ label, grouped }),
);

const sum = (...entries: [string, number][]) =>
  getTradePresenceCardSummary(entries.map(([data_source, total]) => ({ data_source, total })))?.total;
test('sums the first customs entry of each listed source', () => {
  expect(sum(['中国', 3], ['中国', 9], ['全球', 4], ['欧盟', 50])).toBe(7);
  expect(sum(['全球', 0])).toBe(0);
  expect(sum(['欧盟', 50])).toBeUndefined();
  expect([formatTradePresenceDateRange('', ' 2026 '), formatTradePresenceDateRange(null, '')]).toEqual([
    '2026',
    '-',
  ]);
});

test('joining a group or pool only changes companies that were not in it', () => {
  const group = { id: 1, name: '新名字', member_count: 5 };
  const companies: ProspectCompany[] = [
    { id: 1, sea_groups: [{ id: 1, name: '旧名字' }], outreach_agent: { id: 4, name: 'Luna' } },
    { id: 2, sea_groups: [{ id: 9, name: '欧洲' }] },
  ];
  expect(mergeSeaGroupIntoCompanies(companies, [], group)).toBe(companies);
  expect(mergeSeaGroupIntoCompanies(companies, [1], group)).toBe(companies);
  const [first, second] = mergeSeaGroupIntoCompanies(companies, [1, 2], group);
  expect(first).toBe(companies[0]);
  expect(second?.sea_groups).toEqual([{ id: 1, name: '新名字' }]);
  expect(mergeOutreachPoolIntoCompanies(companies, [1], { id: 4, name: 'Luna' })).toBe(companies);
  expect(mergeOutreachPoolIntoCompanies(companies, [1], { id: 4, name: 'Mia' })[0]?.outreach_agent).toEqual({
    id: 4,
    name: 'Mia',
  });
});
