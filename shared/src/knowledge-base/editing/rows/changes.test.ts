import { expect, test } from 'vitest';
import { contentChangesOf, parseEditChanges } from './changes';

const lines = (sign: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${sign}${index}`).join('\n');

test('sorts files by added, modified and deleted, and drops invalid ones', () => {
  const files = [
    { path: '/wiki/c.md', kind: 'renamed' },
    { path: '/wiki/a.md', kind: 'deleted' },
    { path: ' ' },
    null,
    { path: '/wiki/b.md', kind: 'added', displayName: ' 产品 ' },
  ];
  expect(parseEditChanges({ files })).toMatchObject([
    { path: '/wiki/b.md', kind: 'added', displayName: '产品' },
    { path: '/wiki/c.md', kind: 'modified', displayName: null },
    { path: '/wiki/a.md', kind: 'deleted' },
  ]);
  expect([parseEditChanges(null), parseEditChanges({ files: 'x' })]).toEqual([[], []]);
});

test.each([
  ['as reported by the service', { rewrite: true }, true],
  ['line counts without a diff', { added: '25' }, true],
  ['too few lines', { diff: lines('+', 19) }, false],
  ['80 of 100 lines', { diff: `@@ -1 +1 @@\n${lines('+', 80)}\n${lines(' ', 20)}\n` }, true],
  ['79 of 100 lines', { diff: `--- a\n+++ b\n${lines('-', 79)}\n${lines(' ', 21)}\n` }, false],
  ['a truncated diff', { diff: lines('+', 50), truncated: true }, false],
])('detects a rewrite: %s', (_, file, rewrite) => {
  expect(parseEditChanges({ files: [{ path: '/wiki/a.md', ...file }] })).toMatchObject([{ rewrite }]);
});

test('joins adjacent removed and added lines into one change', () => {
  const diff = '--- a\n+++ b\n@@ -1,3 +1,2 @@\n-旧\r\n+新\r\n 同\n-多余\n\\ No newline at end of file\n';
  expect(contentChangesOf(diff)).toEqual([
    { before: '旧', after: '新' },
    { before: '多余', after: '' },
  ]);
});

test('a removed line that begins with dashes is not taken for the header of the diff', () => {
  const diff = '--- a\n+++ b\n@@ -1,2 +1,2 @@\n Best regards\n--- Anna\n+-- Lin\n';
  expect(contentChangesOf(diff)).toEqual([{ before: '-- Anna', after: '-- Lin' }]);
});
