import { inflateRawSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { requestAs } from '../ask';
import { createService } from '../core/service';
import { files } from './seed';

test('the library lists, filters and counts files from conversations', async () => {
  const ask = requestAs(createService(), 'complete');
  const list = async (query = '') =>
    (await (await ask('GET', `/files/library?limit=200&${query}`)).json()).data;
  const { items, counts } = await list();
  expect(items).toHaveLength(counts.all);
  expect(counts.kb + counts.report + counts.attachment + counts.other).toBe(counts.all);
  const sheets = await list('kind=sheet&source=attachment');
  expect(sheets.items.map(({ name }: { name: string }) => name)).toEqual(['frankfurt-cards.xlsx']);

  const [{ file }] = sheets.items;
  await ask('POST', '/favorite/files', { file_ids: [file.fileId] });
  expect((await list()).counts.favorite).toBe(counts.favorite + 1);
  // The client lists the favourites of all sources.
  expect((await list('source=kb')).counts.favorite).toBe(counts.favorite + 1);
  await ask('DELETE', `/favorite/files?file_id=${file.fileId}`);
  expect((await list('favorite_only=true')).items).toHaveLength(counts.favorite);
  expect((await (await ask('GET', '/files/library?sort=colour')).json()).code).toBe(52150);

  // The client computes the number of pages from the count of the selected filter.
  const pages = await list('source=kb&kbKind=page');
  expect(pages.items).toHaveLength(pages.counts.kbKind.page);
  for (const { path, count } of pages.facets.dirs) {
    const { items: inFolder } = await list(`source=kb&dir=${encodeURIComponent(path)}`);
    expect(inFolder).toHaveLength(count);
  }
});

test('several files are downloaded as one archive with unique, portable names', async () => {
  const service = createService({
    seed: (world) => world.get(files).forEach(({ meta }) => (meta.file_name = `A/S: ${meta.file_name}`)),
  });
  const ask = requestAs(service, 'complete');
  const { data } = await (await ask('GET', '/files/library?source=report')).json();
  const [{ name: original, file }] = data.items;
  const name = original.replace('A/S: ', 'A_S_ ');
  const items = [
    { source: 'report', fileId: file.fileId },
    { source: 'report', fileId: file.fileId },
    { source: 'kb', kbPath: '/wiki/公司介绍.md' },
  ];
  const archive = Buffer.from(await (await ask('POST', '/files/batch-download', { items })).arrayBuffer());

  const names = [];
  for (let at = 0; archive.readUInt32LE(at) === 0x04034b50;) {
    const [packed, path] = [archive.readUInt32LE(at + 18), archive.readUInt16LE(at + 26)];
    const start = at + 30 + path;
    names.push(archive.toString('utf8', at + 30, start));
    expect(inflateRawSync(archive.subarray(start, start + packed)).toString()).toMatch(/^# /);
    at = start + packed;
  }
  expect(names).toEqual([name, name.replace('.md', ' (2).md'), '公司介绍.md']);

  const stranger = await requestAs(service, 'quota')('POST', '/files/batch-download', { items });
  expect(stranger.status).toBe(404);
});
