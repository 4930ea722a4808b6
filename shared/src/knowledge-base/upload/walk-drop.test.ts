/*
 * Checks that a drop is flattened into files with relative paths, using hand-made entries that
 * imitate the browser's batches and its short-lived item list.
 */
import { expect, test } from 'vitest';
import { entriesFromDataTransfer } from './walk-drop';

const file = (fullPath: string) => ({
  isFile: true,
  name: fullPath.split('/').at(-1),
  fullPath,
  file: (done: (file: File) => void) => done(new File(['x'], fullPath)),
});
/** Returns its children one at a time, as browsers return large folders in batches. */
const folder = (fullPath: string, ...children: object[]) => ({
  isDirectory: true,
  name: fullPath.split('/').at(-1),
  fullPath,
  createReader: () => {
    // Each reader empties its own copy; the empty batch after the last child ends the reading.
    const left = [...children];
    return { readEntries: (done: (entries: object[]) => void) => done(left.splice(0, 1)) };
  },
});
const dropped = (...entries: object[]) => {
  let isOver = false;
  // The microtask runs once the current code yields, so an entry requested after an await is null
  // and its file would be missing from the result.
  queueMicrotask(() => (isOver = true));
  const items = entries.map((entry) => ({ webkitGetAsEntry: () => (isOver ? null : entry) }));
  return { items, files: [] } as unknown as DataTransfer;
};

test('reads all files of a dropped folder with their paths, except hidden folders', async () => {
  const docs = folder(
    '/docs',
    file('/docs/a.pdf'),
    folder('/docs/.git', file('/docs/.git/x')),
    folder('/docs/sub', file('/docs/sub/b.pdf')),
  );
  // The nested .git is only counted, while .ssh, dropped directly, is reported as an error.
  const { entries, ...rest } = await entriesFromDataTransfer(dropped(docs, folder('/.ssh'), file('/c.txt')));
  expect(entries.map(({ path }) => path)).toEqual(['docs/a.pdf', 'docs/sub/b.pdf', 'c.txt']);
  expect(rest).toEqual({
    ignoredDirs: 1,
    errors: [{ path: '.ssh', message: '这个目录名不可用（不能以 . 开头）：.ssh' }],
  });
});
