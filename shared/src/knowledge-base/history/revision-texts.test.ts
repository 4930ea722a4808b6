/*
 * Checks the text helpers for revisions and versions, and the paging helper `appendPage`, as plain
 * functions without rendering or requests. Small builders fill in the fields a case doesn't care
 * about, so a table row states just what differs. The Chinese texts are compared exactly, so a
 * changed label or separator in the helpers fails here.
 */
import { expect, test } from 'vitest';
import type { KbRevision, KbRevisionItem } from '../api/records';
import {
  revisionFacts,
  revisionItemTarget,
  revisionItemTitle,
  revisionSummaryText,
  revisionVersionText,
  unavailableReason,
} from './revision-texts';
import { appendPage } from './use-revisions';
import { formatSize, formatVersionTime } from './version-texts';

// 整理 is not among the known verbs, so that row keeps only 文件; its /SRC/ shows that internal paths
// are found in upper case too.
test.each([
  ['更新员工人数', '更新员工人数'],
  ['恢复 /wiki/公司.md 到版本 3', '恢复页面到版本 3'],
  ['删除 /deliverables/company-profile.md', '删除交付物'],
  ['整理 /SRC/a.pdf', '文件'],
  ['  ', null],
])('shows the summary %j as %j', (summary, text) => expect(revisionSummaryText(summary)).toBe(text));

const item = (more: Partial<KbRevisionItem>): KbRevisionItem => ({
  resourceType: 'versioned_file',
  path: '/wiki/a.md',
  href: '/knowledge-base/wiki?path=%2Fwiki%2Fa.md',
  beforeVersionNo: 3,
  versionNo: 4,
  ...more,
});
// The tombstone has no target but still gets its title from `path`. The row with /x matches
// neither by path nor by target, so it falls through to 未命名文件.
test.each([
  [{}, { kind: 'page', path: '/wiki/a.md' }, 'v3 → v4', '未命名页面'],
  [{ beforeVersionNo: 4, displayName: ' 甲 ' }, { kind: 'page', path: '/wiki/a.md' }, 'v4', '甲'],
  [{ isTombstone: true }, null, 'v4', '未命名页面'],
  [{ resourceType: 'source_file' }, null, '', '未命名页面'],
  [{ path: '/x', href: '/knowledge-base/wiki?path=%2Fsrc%2Fa' }, null, 'v3 → v4', '未命名文件'],
  [
    { path: '/deliverables/a.md', href: 'https://x.example/web/knowledge-base/deliverables?slug=a' },
    { kind: 'deliverable', slug: 'a' },
    'v3 → v4',
    '未命名交付物',
  ],
])('finds the target of the changed file %j: %j', (more, target, versions, title) => {
  const one = item(more);
  expect([revisionItemTarget(one), revisionVersionText(one), revisionItemTitle(one)]).toEqual([
    target,
    versions,
    title,
  ]);
});

const reason = (more: Partial<KbRevision>) => unavailableReason({ id: '1', ...more });
// The first revision has both expired files and `restorable: false`; the count wins because it is
// the more specific reason.
test('gives the reason why a revision cannot be restored', () => {
  expect([
    reason({ expiredFiles: 3, restorable: false }),
    reason({ hasVersionedFiles: false, restorable: false }),
    reason({ restorable: false }),
    reason({ restorable: true }),
  ]).toEqual(['3 个版本已清理', '仅引用变化', '仅可查看', null]);
});

test('omits unknown facts of a revision', () => {
  const partial = { id: '1', seq: 3, changedFiles: 2, createdAt: 'gestern' };
  expect([partial, { id: '2', seq: null }].map(revisionFacts)).toEqual(['版本 #3 · 2 个文件 · gestern', '']);
});

/**
 * Makes one revision per character: 'abc' gives the ids a, b and c.
 */
const list = (ids: string, total: number) => ({ items: ids.split('').map((id) => ({ id })), total });
test('appends a page without duplicates and detects the end of the list', () => {
  // c is already known, so only d and e are added, and the newer total of 6 is taken over.
  expect(appendPage(list('abc', 5), list('cde', 6))).toEqual(list('abcde', 6));
  // Nothing new arrives, so the total becomes the 5 loaded items although 6 is reported.
  expect(appendPage(list('abcde', 6), list('e', 6))).toEqual(list('abcde', 5));
});

test('formats sizes and times of versions', () => {
  expect([0, NaN, 512, 1536, 1_572_864].map(formatSize)).toEqual(['0 B', '0 B', '512 B', '2 KB', '1.5 MB']);
  expect([null, 'not a date'].map(formatVersionTime)).toEqual(['', 'not a date']);
});
