/*
 * Checks the display formatters of the knowledge base against a table of literal results. Each row
 * calls its formatter while the table is being built, so the test body only compares two finished
 * values. An exception in a formatter therefore breaks the collecting of the table instead of
 * failing one row.
 */
import { expect, test } from 'vitest';
import {
  extensionOf,
  fileLocationLabel,
  fileTypeLabel,
  formatCount,
  formatSpacePair,
  kbDirectoryOf,
} from './file-formats';
import { fmtCount, fmtMonthDay, formatBytes, hostOf, monogram, numOf } from './text-formats';

/**
 * Binary units: 2 * GB is expected as 2048.0 MB, because `formatBytes` stops at MB.
 */
const GB = 1024 ** 3;
const MB = 1024 ** 2;

// The `%s` in the title prints the first value of a row, the actual result. The comparison is
// strict, so `numOf` has to give the number 5 and not '5'.
test.each([
  [formatSpacePair(1.5 * GB, 5 * GB), '1.5/5 GB'],
  [formatSpacePair(0, 500 * MB), '0/500 MB'],
  [formatSpacePair(10 * MB, 5 * GB), '10.0 MB/5 GB'],
  [formatSpacePair(1, 0), '—'],
  [formatBytes(0), '—'],
  [formatBytes(1.5), '1.5 B'],
  [formatBytes(MB), '1.0 MB'],
  [formatBytes(2 * GB), '2048.0 MB'],
  [formatCount('12'), '0'],
  [formatCount(1234.5), '1,235'],
  [fmtCount('12345'), '12,345'],
  [numOf({ total: 5, visible: 3 }), 5],
  [numOf({ visible: 3 }), 3],
  [extensionOf('/a/B.PDF?x=1.png'), 'pdf'],
  [extensionOf('PO #12.pdf'), 'pdf'],
  [extensionOf('.env') + extensionOf('end.'), ''],
  [fileTypeLabel({ name: 'a.json', mime: 'application/json' }), 'JSON'],
  [fileTypeLabel({ name: 'scan', mime: 'image/heic' }), '图片'],
  [fileTypeLabel({ name: 'scan' }), '文件'],
  [kbDirectoryOf('/wiki/products/pumps/index.md'), 'pumps'],
  [kbDirectoryOf('/src/a.pdf'), ''],
  [
    fileLocationLabel({ source: 'kb', location: 'a.example', kb: { path: '/wiki/产品/a.md' } }),
    'a.example / 产品',
  ],
  [fileLocationLabel({ source: 'report', chatName: '', location: 'x' }), '—'],
  [fmtMonthDay('soon'), 'soon'],
  [monogram('  海川'), '海'],
  [hostOf('https://www.a.example:8080/x'), 'www.a.example:8080'],
  [hostOf('a.example/'), 'a.example'],
])('formats a value as %s', (formatted, expected) => expect(formatted).toBe(expected));
