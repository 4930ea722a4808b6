import { expect, test } from 'vitest';
import {
  formatReferenceSize,
  isReferencedMessageFile,
  referencedFilesToComposerPayloads,
  referenceDisplayName,
} from './references';

const MB = 1024 * 1024;
test.each([
  [0, null],
  [-1, null],
  [Number.NaN, null],
  ['12', null],
  [1, '1 KB'],
  [1536, '2 KB'],
  [MB - 1, '1024 KB'],
  [MB, '1.0 MB'],
  [5.5 * MB, '5.5 MB'],
])('formats %s bytes as %s', (size, text) => expect(formatReferenceSize(size)).toBe(text));

test('distinguishes library files from uploads, and returns only those to the composer', () => {
  const files = [
    { key: 'upload.pdf', file_id: 3 },
    { source: 'attachment', file_id: 0 },
    { source: 'kb', kb_path: 'a/b.md', origin_file_name: '介绍.md', mime_type: 'text/markdown' },
    { source: 'report', key: 'r.md', file_id: 9 },
    { source: 'mail', file_id: 4 },
  ];
  expect(files.map(isReferencedMessageFile)).toEqual([false, false, true, true, true]);
  const unknown = { mime_type: 'application/octet-stream' };
  expect(referencedFilesToComposerPayloads(files)).toEqual([
    { source: 'kb', key: '', kb_path: 'a/b.md', origin_file_name: '介绍.md', mime_type: 'text/markdown' },
    { source: 'report', key: 'r.md', file_id: 9, origin_file_name: 'r.md', ...unknown },
    { source: 'attachment', key: '', file_id: 4, origin_file_name: '未命名文件', ...unknown },
  ]);
  expect(referenceDisplayName({ origin_file_name: '  ' })).toBe('');
});
