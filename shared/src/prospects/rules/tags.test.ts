import { expect, it, test } from 'vitest';
import type { ProspectTag } from '../data/tag';
import { countCompaniesForQuickFilterTag } from '../filter/tag-bar/count-by-tag';
import { canOperateAgent, filterCompaniesByUserId, isOrgAdminUser, scopeTags, type TagScope } from './scope';
import { sortCompaniesByMode } from './sort';
import {
  countCompaniesByTag,
  filterCompaniesByTagId,
  filterCompanyAssignableTags,
  getTagPillAppearance,
  sortTagsForDisplay,
} from './tags';

const idsOf = (records: readonly { id: number }[]) => records.map(({ id }) => id);
const THEME = { BG_3: 'grey', TEXT_1: 'black' };

it.each([
  [' ', 'grey', 'black'],
  ['red', 'grey', 'black'],
  ['abc', 'rgba(170,187,204,0.1)', '#abc'],
  ['#0A141e80', 'rgba(10,20,30,0.1)', '#0A141e80'],
])(
  'a tag with the colour "%s" has the background %s and the text colour %s',
  (color, backgroundColor, text) =>
    expect(getTagPillAppearance({ color }, THEME)).toEqual({ backgroundColor, color: text }),
);

test('sorts system tags first and tags without a position last; never assigns saved filters', () => {
  const tags: ProspectTag[] = [
    { id: 1, name: '乙' },
    { id: 2, name: '甲' },
    { id: 3, name: '丙', sort_order: 9, color: ' ' },
    { id: 4, name: '丁', sort_order: 99, color: '#fff' },
    { id: 5, name: '筛选', sort_order: 1, tag_type: 'QUICK_FILTER', filter_criteria: null },
  ];
  expect(idsOf(sortTagsForDisplay(tags))).toEqual([4, 5, 3, 2, 1]);
  expect(idsOf(filterCompanyAssignableTags(tags))).toEqual([1, 2, 3, 4]);
});

test('counts the companies with a tag', () => {
  const tag = { id: 7, name: '老客户' };
  const companies = [{ id: 1, tags: [tag] }, { id: 2 }, { id: 3, tags: [tag, tag] }];
  expect([...countCompaniesByTag(companies)]).toEqual([[7, 2]]);
  expect(idsOf(filterCompaniesByTagId(companies, 7))).toEqual([1, 3]);
  expect(filterCompaniesByTagId(companies, null)).toBe(companies);
  expect(countCompaniesForQuickFilterTag(companies, { ...tag, tag_type: 'QUICK_FILTER' })).toBe(3);
});

const admin = { org_role: 'admin', org_status: 'active', org_id: 1 };
const TAGS: ProspectTag[] = [
  { id: 1, name: 'own', user_id: 5 },
  { id: 2, name: 'theirs', user_id: '6' },
  { id: 3, name: 'without owner' },
];

it.each<[string, Partial<TagScope>, number[]]>([
  ['a member', { userInfo: { org_role: 'member', org_status: 'active' } }, [1, 2, 3]],
  [
    'an administrator of an inactive organisation',
    { userInfo: { ...admin, org_status: 'expired' } },
    [1, 2, 3],
  ],
  ['an administrator', {}, [1, 3]],
  ['an administrator viewing own companies', { member: '5', selectedMember: '6' }, [1, 3]],
  ['an administrator who selected a member', { selectedMember: '6' }, [2]],
  ['an administrator viewing a member’s company', { member: '6' }, [2]],
])('%s can choose the tags', (_, scope, ids) =>
  expect(idsOf(scopeTags(TAGS, { userId: '5', selectedMember: null, userInfo: admin, ...scope }))).toEqual(
    ids,
  ),
);

test('recognizes the owner of companies and assistants', () => {
  const companies = [{ id: 1, user_id: '5' }, { id: 2 }];
  expect(idsOf(filterCompaniesByUserId(companies, 5))).toEqual([1]);
  expect(idsOf(filterCompaniesByUserId(companies, ''))).toEqual([1, 2]);
  const access = { userId: '5', userInfo: admin };
  const theirs = { user_id: '6', organization_id: '1' };
  expect(canOperateAgent(theirs, access)).toBe(true);
  expect(canOperateAgent(theirs, { ...access, userInfo: { ...admin, org_role: 'member' } })).toBe(false);
  expect(canOperateAgent({ ...theirs, organization_id: null }, access)).toBe(false);
  expect(canOperateAgent(null, access)).toBe(false);
  expect(isOrgAdminUser({ user_role: 'super_admin', org_status: 'active' })).toBe(true);
});

it.each([
  ['priority_desc', [1, 3, 2, 4]],
  ['priority_asc', [2, 4, 3, 1]],
  ['discover_desc', [3, 2, 1, 4]],
  ['discover_asc', [1, 2, 3, 4]],
] as const)('companies in the order %s', (mode, ids) => {
  const companies = [
    { id: 4, created_at: '' },
    { id: 1, priority: 'P1 ', created_at: '2026-01-01T00:00:00Z' },
    { id: 2, created_at: '2026-01-02T00:00:00Z' },
    { id: 3, priority: 'p2', created_at: '2026-01-03T00:00:00Z' },
  ];
  expect(idsOf(sortCompaniesByMode(companies, mode))).toEqual(ids);
});
