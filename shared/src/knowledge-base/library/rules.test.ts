import { expect, test } from 'vitest';
import type { FileLibraryItem } from '@/conversation/library/types';
import { resolveFileActions, type FileHandlers } from './file-actions';
import { iconSpecOf, statusPillOf } from './file-display';
import { DEFAULT_FILTERS, pageCountOf, withSource } from './filters';
import { resolvePreviewKind } from './preview/preview-kind';
import { NOTHING_SELECTED, toggleSelectAll, toggleSelect } from './selection';
import { errorOf } from './use-file-library';

const stored = (name: string, more: Partial<FileLibraryItem> = {}): FileLibraryItem => ({
  uid: name,
  name,
  source: 'attachment',
  file: { fileId: 1, key: 'a' },
  ...more,
});
const inKb = (name: string, kind: string, path: string | null = `/src/${name}`): FileLibraryItem => ({
  uid: name,
  name,
  source: 'kb',
  kb: { path, kind },
});

test.each<[FileLibraryItem, string, string]>([
  [stored('备注.TXT'), 'file-text', 'file'],
  [stored('logo.SVG', { mime: 'application/octet-stream' }), 'file-image', 'image'],
  [stored('报价.pdf', { mime: 'text/html' }), 'file-pdf', 'file'],
  [stored('海关.json', { file: { fileId: 1, key: 'a', type: 'tendata', tendataId: 3 } }), 'tendata', 'file'],
  [stored('海关.json', { file: { fileId: 1, key: 'a', type: 'tendata' } }), 'unsupported', 'file'],
  [stored('周报.md', { source: 'report', file: { fileId: 1, key: '' } }), 'unsupported', 'book'],
  [inKb('目录.pdf', 'resource'), 'kb-pdf', 'file'],
  [inKb('关于我们', 'page'), 'kb-page', 'file'],
  [inKb('关于我们', 'page', null), 'unsupported', 'file'],
])('previews %o as %s', (item, kind, icon) => {
  expect([resolvePreviewKind(item), iconSpecOf(item).icon]).toEqual([kind, icon]);
});

const labels = (item: FileLibraryItem) =>
  resolveFileActions(item, {} as FileHandlers).map(({ label }) => label);
test('offers only the actions available for a file', () => {
  const able = { capabilities: { reference: true, openChat: true }, chatId: 7 };
  expect(labels(stored('周报.md', { source: 'report', ...able }))).toEqual([
    '引用到对话',
    '查看原对话',
    '打开报告',
    '下载',
    '导出为 PDF',
    '导出为 Word',
    '删除',
  ]);
  expect(labels(inKb('目录.pdf', 'resource'))).toEqual(['下载']);
  expect(labels(stored('x', { source: 'other', capabilities: { download: false } }))).toEqual([]);
  expect(statusPillOf(stored('x', { capabilities: { preview: false, download: true } }))?.label).toBe(
    '不可预览',
  );
  expect(statusPillOf(stored('x'))).toBeNull();
});

test('limits the selection to five files and says so', () => {
  const items = Array.from({ length: 7 }, (_, index) => stored(String(index)));
  const full = toggleSelectAll(NOTHING_SELECTED, items);
  expect([full.uids.size, full.limitNotice]).toEqual([5, '单次最多选择 5 个文件，已选中前 5 个']);
  expect(toggleSelect(full, '6')).toEqual({ uids: full.uids, limitNotice: '单次最多选择 5 个文件' });
  expect(toggleSelect(full, '0')).toEqual({ uids: new Set(['1', '2', '3', '4']), limitNotice: null });
  expect(toggleSelectAll(full, items.slice(0, 5)).uids.size).toBe(0);
});

test('counts pages for the filters and resets those that another source does not offer', () => {
  const counts = { all: 200, kb: 200, kbKind: { image: 3 } };
  const kb = withSource({ ...DEFAULT_FILTERS, kind: 'sheet' }, 'kb');
  expect(kb.kind).toBe('all');
  expect(pageCountOf(kb, counts)).toEqual({ total: 200, pages: 4 });
  const images = { ...kb, kbKind: 'image', dir: '/src/a' } as const;
  expect(pageCountOf(images, counts)).toEqual({ total: 3, pages: 1 });
  expect(withSource(images, 'report')).toMatchObject({ kbKind: 'all', dir: null });
  expect(pageCountOf(DEFAULT_FILTERS, undefined)).toEqual({ total: 0, pages: 1 });
});

test.each([
  [{ error: '认证失败', status: 401, data: {} }, 'unauthorized', 401],
  [{ error: 'x', status: 400, errorCode: 52_150, data: {} }, 'invalid', 400],
  [{ error: 'Failed to fetch', status: 500 }, 'network', null],
])('classifies %o as %s', (failure, kind, status) => {
  const error = errorOf(failure);
  expect(error).toMatchObject({ kind, status });
  expect(error.message).toMatch(/^[^a-z]+$/);
});
