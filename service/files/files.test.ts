import { inflateRawSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { ACCOUNTS, type AccountName } from '../account/seed';
import { createService } from '../core/service';
import { openSession } from '../core/sessions';

function as(name: AccountName, service = createService()) {
  const { token } = openSession(service.world, ACCOUNTS[name].user_id);
  return (method: string, path: string, body?: unknown) => {
    const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' };
    const init = { method, headers, ...(body ? { body: JSON.stringify(body) } : {}) };
    return service.fetch(new Request(`http://service.test/w/x/web${path}`, init));
  };
}

test('the library lists, filters and counts what conversations left behind', async () => {
  const ask = as('complete');
  const list = async (query = '') => (await (await ask('GET', `/files/library?${query}`)).json()).data;
  const { items, counts } = await list();
  expect(items).toHaveLength(counts.all);
  expect(counts.report + counts.attachment + counts.other).toBe(counts.all);
  const sheets = await list('kind=sheet');
  expect(sheets.items.map(({ name }: { name: string }) => name)).toEqual(['frankfurt-cards.xlsx']);

  const [{ file }] = sheets.items;
  await ask('POST', '/favorite/files', { file_ids: [file.fileId] });
  expect((await list()).counts.favorite).toBe(counts.favorite + 1);
  await ask('DELETE', `/favorite/files?file_id=${file.fileId}`);
  expect((await list('favorite_only=true')).items).toHaveLength(counts.favorite);
  expect((await (await ask('GET', '/files/library?sort=colour')).json()).code).toBe(52150);
});

test('several files come as one archive, also when they share a name', async () => {
  const service = createService();
  const ask = as('complete', service);
  const { data } = await (await ask('GET', '/files/library?source=report')).json();
  const [{ name, file }] = data.items;
  const items = [file, file].map(({ fileId }) => ({ source: 'report', fileId }));
  const archive = Buffer.from(await (await ask('POST', '/files/batch-download', { items })).arrayBuffer());

  const names = [];
  for (let at = 0; archive.readUInt32LE(at) === 0x04034b50;) {
    const [packed, path] = [archive.readUInt32LE(at + 18), archive.readUInt16LE(at + 26)];
    const start = at + 30 + path;
    names.push(archive.toString('utf8', at + 30, start));
    expect(inflateRawSync(archive.subarray(start, start + packed)).toString()).toMatch(/^# /);
    at = start + packed;
  }
  expect(names).toEqual([name, name.replace('.md', ' (2).md')]);

  const stranger = await as('quota', service)('POST', '/files/batch-download', { items });
  expect(stranger.status).toBe(404);
});
