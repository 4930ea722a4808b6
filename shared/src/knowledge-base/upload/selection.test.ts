import { expect, test } from 'vitest';
import {
  analyzeSelection,
  createUploadSelection,
  formatProgressBytes,
  KB_UPLOAD_MAX_BATCH_BYTES,
  KB_UPLOAD_MAX_FILE_BYTES as LARGEST,
} from './selection';

const analyze = (path: string, bytes = 1) => analyzeSelection([{ key: 'a', path, bytes }]);

test.each([
  ['docs\\a.pdf', 'docs/a.pdf'],
  [' ./a/./b.txt ', 'a/b.txt'],
])('normalizes %j to %s', (path, sent) => expect(analyze(path).accepted).toMatchObject([{ path: sent }]));

test.each(['.git/config', 'a/.DS_Store', '.hidden', 'a/~$目录.docx', 'a/Thumbs.db'])(
  'ignores the hidden file %s',
  (path) => expect(analyze(path)).toMatchObject({ accepted: [], errors: [], ignoredCount: 1 }),
);

test.each([
  ['../.env', 1, '文件名不能包含 ..'],
  ['/./', 1, '文件名不合法'],
  ['a\0b', 1, '文件名不合法'],
  ['大.pdf', LARGEST + 1, '大.pdf 超过 25MB 上限，已拒绝'],
])('rejects %j of %i bytes', (path, bytes, message) =>
  expect(analyze(path, bytes)).toMatchObject({ accepted: [], errors: [{ message }] }),
);

test('removing a file accepts the duplicate that it excluded', () => {
  const selection = createUploadSelection();
  const { addedKeys } = selection.add([
    { path: 'a/b.txt', bytes: LARGEST },
    { path: 'a\\b.txt', bytes: 5 },
  ]);
  expect(selection.getState()).toMatchObject({
    ready: false,
    errors: [{ key: addedKeys[1], path: 'a/b.txt' }],
  });
  expect(selection.remove(addedKeys[0] ?? '')).toBe(true);
  expect(selection.getState()).toMatchObject({ ready: true, totalBytes: 5 });

  selection.add([], { ignoredDirs: 2, errors: [{ path: '.git', message: '不可用' }] });
  const [error] = selection.getState().errors;
  expect(selection.getState()).toMatchObject({ ready: false, ignoredCount: 2 });
  expect(selection.remove(error?.key ?? '')).toBe(true);
  expect(selection.remove('raw-99')).toBe(false);

  selection.clear();
  const four = ['a', 'b', 'c', 'd'].map((path) => ({ path, bytes: LARGEST }));
  expect(selection.add(four).state).toMatchObject({ ready: true, totalBytes: KB_UPLOAD_MAX_BATCH_BYTES });
  expect(selection.add([{ path: 'e', bytes: 1 }]).state).toMatchObject({
    ready: false,
    accepted: { length: 5 },
    errors: [{ key: 'batch-size' }],
  });
});

test.each([
  [-1, '0 B'],
  [1023.4, '1023 B'],
  [1536, '1.5 KB'],
  [1024 ** 2, '1.0 MB'],
])('formats %i bytes as %s', (size, text) => expect(formatProgressBytes(size)).toBe(text));
