import { expect, test } from 'vitest';
import type { FileLibraryItem } from '@/conversation/library/types';
import { referenceLimitOf, toggleFileReference } from '@/conversation/library/file-reference';
import {
  getReferencedFiles,
  removeReferencedFileAt,
  setPendingFileReferences,
  setReferencedFiles,
  subscribeFileReferences,
  takeTransferredFiles,
} from '@/conversation/library/file-reference-draft';
import { toReferencePayload } from '@/conversation/library/reference-payload';
import { buildSlashSections, toSlashEntry } from './slash-entries';

const KEY = 'vostrel:file-references';
const page: FileLibraryItem = { uid: 'kb:/a.md', name: '公司介绍', source: 'kb', kb: { path: '/a.md' } };
const report: FileLibraryItem = {
  uid: 'file:7',
  name: '报告.md',
  source: 'report',
  file: { fileId: 7, key: 'files/a' },
  sizeBytes: 1536,
  chatName: '德国买家',
};
const payload = (item: FileLibraryItem) => toReferencePayload(item)!;

test('creates references only for library items with all required fields', () => {
  const items: FileLibraryItem[] = [
    page,
    report,
    { ...report, source: 'other' },
    { uid: '1', name: '无路径', source: 'kb', kb: {} },
    { uid: '2', name: '无键', source: 'attachment', file: { fileId: 1 } },
    { uid: '3', name: '无编号', source: 'report', file: { key: 'x' } },
  ];
  expect(items.map((item) => toReferencePayload(item)?.source)).toEqual([
    'kb',
    'report',
    'attachment',
    undefined,
    undefined,
    undefined,
  ]);
  expect(toSlashEntry(report)).toMatchObject({ uid: 'file:7', meta: '德国买家 · 1.5 KB' });
});

test('lists referenced files first and only once', () => {
  const entries = [page, report].map((item) => toSlashEntry(item)!);
  const sections = buildSlashSections(entries, [payload(page)]);
  expect(sections.map(({ label, entries: rows }) => [label, rows.map((row) => row.label)])).toEqual([
    ['已引用', ['公司介绍']],
    ['报告', ['报告.md']],
  ]);
  expect(toggleFileReference([payload(page), payload(report)], payload({ ...page, name: '新名' }))).toEqual([
    payload(report),
  ]);
});

test.each([
  [{ maxReferences: 8.7 }, 8],
  [{ maxReferences: 0 }, 5],
  [{ maxReferences: '9' }, 5],
  [undefined, 5],
])('reads the limit of %j as %i', (limits, limit) => expect(referenceLimitOf(limits)).toBe(limit));

test('restores the draft after a reload, notifies subscribers, and deletes the entry with the last file', () => {
  let notifications = 0;
  const stop = subscribeFileReferences(() => (notifications += 1));
  setReferencedFiles([payload(page), payload(report)]);
  expect(JSON.parse(sessionStorage.getItem(KEY) ?? '')).toMatchObject({ target: { kind: 'new' } });
  expect(removeReferencedFileAt(0)).toEqual([payload(report)]);
  removeReferencedFileAt(0);
  expect(sessionStorage.getItem(KEY)).toBeNull();
  expect(notifications).toBe(3);
  sessionStorage.setItem(KEY, 'nonsense');
  expect(getReferencedFiles()).toEqual([]);
  stop();
});

test("keeps the current chat's files when files are transferred to another chat", () => {
  const target = { kind: 'existing', chatId: '5', name: '' } as const;
  const transfer = () => setPendingFileReferences({ target, files: [payload(page)], createdAt: '' });
  setReferencedFiles([payload(report)]);
  transfer();
  expect(takeTransferredFiles('5')).toEqual([payload(page)]);
  expect(getReferencedFiles()).toEqual([payload(report)]);
  // A removed file does not come back.
  transfer();
  removeReferencedFileAt(0);
  expect(takeTransferredFiles('5')).toEqual([]);
  expect(getReferencedFiles()).toEqual([payload(report)]);
});
