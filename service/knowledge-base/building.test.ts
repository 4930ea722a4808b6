import { expect, test } from 'vitest';
import type { KbOverview } from '@/knowledge-base/api/records';
import type { AccountName } from '../account/seed';
import { requestAs } from '../ask';
import { MINUTE, SECOND, frozenClock } from '../core/clock';
import { createService } from '../core/service';

function start(name: AccountName, service = createService({ clock: frozenClock() })) {
  const ask = requestAs(service, name);
  const call = async (method: string, path: string, body?: unknown) => {
    const response = await ask(method, path, body);
    const text = await response.json();
    return { status: response.status, ...text, data: text.data };
  };
  const overview = async (): Promise<KbOverview> => (await call('GET', '/kb/overview')).data;
  return { service, call, overview };
}

test('builds a first knowledge base from a web site and grants the gift once', async () => {
  const { service, call, overview } = start('newcomer');
  expect(await overview()).toMatchObject({ onboarding: 'none', binding: null, latestTask: null });
  const { data: gift } = await call('GET', '/kb/build-gift');
  expect(gift).toMatchObject({ granted: false, has_kb: false });

  expect(await call('POST', '/kb/build', { url: 'www.acme.example' })).toMatchObject({ status: 202 });
  expect(await call('POST', '/kb/build', { url: 'www.acme.example' })).toMatchObject({ code: 52132 });
  expect(await overview()).toMatchObject({ onboarding: 'none', binding: { displayName: 'Acme' } });
  service.clock.advance(15 * SECOND);
  const half = (await overview()).latestTask;
  expect(half).toMatchObject({ stage: 'collect', status: 'running', collected: 0 });

  service.clock.advance(15 * SECOND);
  const published = await overview();
  expect(published).toMatchObject({ onboarding: 'ready', latestTask: { stage: 'synthesize' } });
  expect(published.deliverables?.filter(({ exists }) => exists)).toHaveLength(0);
  service.clock.advance(MINUTE);
  const done = await overview();
  expect(done.latestTask).toMatchObject({ status: 'succeeded', revision: { changedFiles: 4 } });
  expect(done.deliverables?.every(({ exists }) => exists)).toBe(true);
  expect((await call('GET', '/kb/build-gift')).data).toMatchObject({ granted: true, has_kb: true });

  // Nothing was read, and every text says so.
  const paths = done.latestTask?.revision?.items?.map(({ path }) => path) ?? [];
  for (const path of paths)
    expect((await call('GET', `/kb/read?path=${path}`)).data.markdown).toMatch(/^# .+\n\n> 这是示例/);
});

test('a build continues after a restart of the service', async () => {
  const first = start('newcomer');
  await first.call('POST', '/kb/build', { url: 'acme.example' });
  const clock = frozenClock({ at: first.service.clock.now() + MINUTE });
  const next = start('newcomer', createService({ clock, data: structuredClone(first.service.world.data) }));
  expect(await next.overview()).toMatchObject({ onboarding: 'ready', latestTask: { status: 'succeeded' } });
});

test.each<[AccountName, object]>([
  ['invited', { onboarding: 'none', latestTask: { status: 'running', stage: 'collect', collected: 12 } }],
  ['password', { onboarding: 'none', binding: {}, latestTask: { status: 'failed' } }],
  ['nopoints', { onboarding: 'ready', binding: { websiteUrl: null } }],
  ['admin', { onboarding: 'ready', nav: [], stats: { sources: 12 } }],
])('the seeded knowledge base of "%s" has its special state', async (name, state) => {
  expect(await start(name).overview()).toMatchObject(state);
});

test('an unreadable site fails the build and changes nothing; another site replaces the old one', async () => {
  const { service, call, overview } = start('complete');
  const pages = async () => (await overview()).nav?.length ?? 0;
  const before = await pages();
  await call('POST', '/kb/rebuild', { websiteUrl: 'broken.example' });
  service.clock.advance(MINUTE);
  const failed = await overview();
  expect(failed).toMatchObject({
    binding: { websiteUrl: 'https://landeng.example' },
    latestTask: { status: 'failed', rebuild: { mode: 'new_site', targetHost: 'broken.example' } },
  });
  expect(await pages()).toBe(before);

  service.clock.advance(25 * 60 * MINUTE);
  const later = start('complete', service); // The session has expired.
  await later.call('POST', '/kb/rebuild', { websiteUrl: 'acme.example' });
  service.clock.advance(MINUTE);
  expect(await later.overview()).toMatchObject({ binding: { websiteUrl: 'https://acme.example' } });
  expect((await later.call('GET', '/kb/sites')).data.sites).toMatchObject([
    { host: 'acme.example', isPrimary: true },
  ]);
  expect(await later.call('GET', '/kb/read?path=/src/landeng.example/images/ld-210.png')).toMatchObject({
    status: 404,
  });
  // Uploaded files are kept, because they do not come from the old site.
  expect(await later.call('GET', '/kb/read?path=/src/uploads/产品/出口报价表.xlsx')).toMatchObject({
    status: 200,
  });
});

test('files with the same name in two folders become two pages and change no others', async () => {
  const { service, call } = start('complete');
  const form = new FormData();
  // "价格" in GB 18030.
  const texts = { '欧洲/价格表.txt': Uint8Array.of(0xbc, 0xdb, 0xb8, 0xf1), '美国/价格表.txt': '6.10 USD' };
  for (const [path, text] of Object.entries(texts))
    form.append('files', new File([text], path, { type: 'text/plain' }));
  form.append('paths', JSON.stringify(Object.keys(texts)));
  // The user has restored an earlier version of this document.
  const path = '/deliverables/company-profile.md';
  const { versions } = (await call('GET', `/kb/file-versions?path=${path}`)).data;
  await call('POST', '/kb/file-versions/restore', { path, versionId: versions.at(-1).id });
  const profile = await call('GET', `/kb/read?path=${path}`);

  const { data } = await call('POST', '/kb/uploads', form);
  await call('POST', '/kb/enrich', data);
  service.clock.advance(MINUTE);
  const read = async (folder: string) =>
    (await call('GET', `/kb/read?path=/wiki/上传资料/${folder}/价格表.txt.md`)).data.markdown;
  expect([await read('欧洲'), await read('美国')]).toEqual([
    expect.stringContaining('价格\n'),
    expect.stringContaining('6.10 USD'),
  ]);
  expect((await call('GET', `/kb/read?path=${path}`)).data).toEqual(profile.data);
});
