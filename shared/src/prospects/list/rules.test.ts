import { expect, it, test } from 'vitest';
import type { ProspectCompany } from '../data/company';
import { EMPTY_PROSPECT_ADVANCED_FILTER as NO_FILTER } from '../filter/model';
import { chipValue, FILTER_CHIPS, hiddenConditions, toggleChoice } from './head/chips';
import { buildFlatEntries, buildRoundEntries, pastRoundKey, rowSpace } from './rows/entries';
import { listLayout } from './layout';
import { NarrowRows } from './rows/narrow-rows';
import { initialSections, updateSections } from './rows/sections';
import {
  batchActions,
  groupBySeaGroup,
  queueFullText,
  selectable,
  selectionLimit,
} from './selection/selection-rules';
import { foldsEntries, toolbarEntries } from './head/toolbar';

const some = (count: number, from = 1): ProspectCompany[] =>
  Array.from({ length: count }, (_, index) => ({ id: from + index }));
const ALL_OPEN = { current: true, past: true, reference: true };
const types = (entries: readonly { key: string | number }[]) => entries.map(({ key }) => key).join(' ');

const DESK = { isPhone: false, width: 1200, isShortViewport: false };
test.each([
  [{}, DESK, { isDense: false, hasCompactPager: false, isPaged: true, pageSize: 20, restoresPosition: true }],
  [{}, { ...DESK, width: 819 }, { isDense: true, hasCompactPager: false }],
  [{}, { ...DESK, width: 759 }, { isDense: true, hasCompactPager: true }],
  [{}, { ...DESK, isShortViewport: true }, { isShort: true, isDense: false, hasCompactPager: true }],
  [{}, { ...DESK, isPhone: true, isShortViewport: true }, { isShort: false, pageSize: 10 }],
  [{ inChatCard: true }, { ...DESK, width: 400, isShortViewport: true }, { isDense: false, isPaged: false }],
  [{ pickerMode: true }, DESK, { isPaged: false, separatesRelated: false }],
  [{ trashMode: true }, DESK, { isPaged: true, separatesRelated: false }],
  [{ lockSelectionMode: true }, DESK, { isPaged: true, restoresPosition: false }],
  [{ externalList: true }, DESK, { restoresPosition: false }],
])('the layout of %j in %j is %j', (kind, place, layout) =>
  expect(listLayout(kind, place)).toMatchObject(layout),
);

it('shows rounds, the placeholder between them, and the pager of earlier ones only while they are open', () => {
  const round = { latest: some(2), past: some(25, 11), shownPast: some(2, 11), expanded: ALL_OPEN };
  expect(types(buildRoundEntries({ ...round, isGenerating: true }))).toBe(
    'round-header-current 1 2 generating-skeleton round-header-past 11 12 past-pagination',
  );
  const closed = { ...ALL_OPEN, past: false };
  const entries = buildRoundEntries({ ...round, expanded: closed, isGenerating: false });
  expect(types(entries)).toBe('round-header-current 1 2 round-header-past');
  const empty = { latest: [], past: [], shownPast: [], expanded: ALL_OPEN, isGenerating: false };
  expect(types(buildRoundEntries(empty))).toBe('round-header-current');
});

it('puts related companies below every page, and more space where a section ends', () => {
  const flat = { shown: some(2), mainCount: 45, related: some(1, 9), expanded: ALL_OPEN };
  const entries = buildFlatEntries({ ...flat, isGenerating: false });
  expect(types(entries)).toBe('1 2 reference-header reference-9');
  const spaces = (isDense: boolean, isGenerating: boolean) =>
    entries.flatMap((entry) => {
      if (entry.type !== 'company') return [];
      const { above, below } = rowSpace(entry, { isDense, isGenerating });
      return `${above}/${below}`;
    });
  expect(spaces(false, false)).toEqual(['12/6', '6/12', '12/12']);
  expect(spaces(true, true)).toEqual(['12/2', '2/2', '12/2']);
});

it('expands rounds when one is added, and related companies once if there are no others', () => {
  expect(pastRoundKey(some(11))).toBe('11:11,10,9,8,7,6,5,4,3,2');
  const current = { listKey: 'a', filterKey: 'a', roundKey: '', pastPages: 3, relatedCount: 4, mainCount: 0 };
  const opened = updateSections(initialSections(current), current);
  expect(opened.expanded.reference).toBe(true);
  const closed = { ...opened, pastPage: 3, expanded: { current: false, past: false, reference: false } };
  expect(updateSections(closed, current)).toBe(closed);
  expect(updateSections(closed, { ...current, pastPages: 2 }).pastPage).toBe(2);
  expect(updateSections(closed, { ...current, roundKey: '1:5' }).expanded).toMatchObject({
    current: true,
    past: true,
  });
  const other = updateSections(opened, { ...current, filterKey: 'b', mainCount: 9 });
  expect([other.expanded.reference, other.pastPage]).toEqual([false, 1]);
});

it('keeps the narrow layout for unmounted rows until the width changes or the company is removed', () => {
  const reports: boolean[] = [];
  const rows = new NarrowRows((isNarrow) => reports.push(isNarrow));
  const last = () => reports.at(-1);
  // The last layout stays until a row is measured, to keep the scroll position.
  rows.forgetUnmounted();
  expect(reports).toEqual([]);
  rows.report(1, true);
  rows.report(2, false);
  expect(last()).toBe(true);
  rows.markUnmounted(1);
  rows.report(2, false);
  expect(last()).toBe(true);
  rows.report(1, true);
  rows.forgetUnmounted();
  expect(last()).toBe(true);
  rows.markUnmounted(1);
  rows.forgetUnmounted();
  expect(last()).toBe(false);
  rows.report(3, true);
  rows.keepOnly([{ id: 4 }]);
  expect(last()).toBe(false);
  rows.report(5, true);
  rows.report(5, false);
  expect(last()).toBe(false);
});

it('rounds the limit and explains what is full', () => {
  expect([2.7, -1, undefined].map(selectionLimit)).toEqual([2, 0, null]);
  expect(queueFullText(5)).toContain('5 家');
  expect(queueFullText(0)).toBe('当前背调队列已满');
});

const RIGHTS = {
  trashMode: false,
  isLocked: false,
  isOwnScope: true,
  canExport: true,
  canTrash: true,
  canRestore: true,
};
test.each([
  [{}, 'export tag joinGroup leaveGroup joinPool quote trash'],
  [{ trashMode: true }, 'restore'],
  [{ isOwnScope: false }, 'export'],
  [{ canExport: false, canTrash: false }, 'tag joinGroup leaveGroup joinPool quote'],
  [{ isLocked: true }, ''],
])('batch actions with %j: %s', (rights, actions) =>
  expect(batchActions({ ...RIGHTS, ...rights }).join(' ')).toBe(actions),
);

const inGroup = (id: number, group?: number) => ({
  id,
  sea_groups: group ? [{ id: group, name: '' }] : [],
});
it('groups companies by the group they are in, in the order of the list', () => {
  expect([...groupBySeaGroup([inGroup(1, 8), inGroup(2), inGroup(3, 7), inGroup(4, 8)])]).toEqual([
    [8, [1, 4]],
    [7, [3]],
  ]);
});

const BARE = {
  inChatCard: false,
  pickerMode: false,
  trashMode: false,
  readOnly: false,
  isLocked: false,
  isSelecting: false,
  isPhone: false,
  canExport: true,
  hasCompanies: false,
  isFiltered: false,
  canSearch: true,
  canFilter: true,
  canImport: false,
  canOpenTrash: false,
  canCloseTrash: false,
};
const PAGE = { hasCompanies: true, canImport: true, canOpenTrash: true, canCloseTrash: true };
test.each([
  ['an empty page', {}, 'showsChips'],
  ['an empty read-only list', { readOnly: true }, ''],
  ['the page', PAGE, 'batch export import search showsChips showsToolbar sort trash'],
  ['the page while selecting', { ...PAGE, isSelecting: true }, 'export search showsChips showsToolbar sort'],
  ['the recycle bin', { ...PAGE, trashMode: true, canFilter: false }, 'back batch search showsToolbar'],
  ['a picker', { pickerMode: true, isLocked: true }, 'search showsChips showsToolbar'],
  [
    'a phone',
    { ...PAGE, isPhone: true },
    'batch filter import phoneExport search showsChips showsToolbar sort trash',
  ],
])('%s has: %s', (_, inputs, entries) => {
  const shown = Object.entries(toolbarEntries({ ...BARE, ...inputs })).filter(([, isShown]) => isShown);
  expect(
    shown
      .map(([name]) => name)
      .toSorted()
      .join(' '),
  ).toBe(entries);
});

it('folds import and recycle bin when the search box would be narrower than 220', () => {
  expect([foldsEntries(636, 300, 100), foldsEntries(635, 300, 100), foldsEntries(635, 0, 100)]).toEqual([
    false,
    true,
    false,
  ]);
});

it('describes the filter, shows codes without a name, and counts conditions without a chip', () => {
  const filter = {
    ...NO_FILTER,
    hasVerifiedEmail: true,
    countryCodes: ['de', 'xk'],
    tagIds: [4, 5],
    seaGroupIds: [0],
    companyNameKeyword: 'gmbh',
    discovered: { from: '2026-01-01', to: '2026-02-01' },
  };
  const sources = {
    availableTags: [
      { id: 4, name: '已寄样' },
      { id: 6, name: '已询价' },
    ],
  };
  const texts = FILTER_CHIPS.map((chip) => chipValue(chip, filter, sources)).filter(Boolean);
  expect(texts).toEqual(['只看有的', '德国 · XK', '已寄样 · 5', '未分组']);
  expect(hiddenConditions(filter)).toBe(4);
  expect(hiddenConditions(NO_FILTER)).toBe(0);
  const tags = FILTER_CHIPS.find(({ field }) => field === 'tagIds')!;
  expect(toggleChoice(filter, tags, sources, '4').tagIds).toEqual([5]);
  expect(toggleChoice(filter, tags, sources, '6').tagIds).toEqual([4, 5, 6]);
});

const blockReason = ({ id }: ProspectCompany) => (id === 3 ? '已在队列中' : undefined);
test.each([
  [false, [1]],
  [true, [1, 2]],
])('"select all" omits blocked companies, and deleted ones outside the recycle bin: %s', (inTrash, ids) => {
  const companies = [{ id: 1 }, { id: 2, is_deleted: true }, { id: 3 }] as ProspectCompany[];
  expect(selectable(companies, blockReason, inTrash)).toEqual(ids);
});
