/*
 * Runs the knowledge base client against a simulated service and checks the returned results, and
 * where it matters the requests behind them. Tasks take time on the service's own clock, so a test
 * calls `service.clock.advance` before it expects a finished task. Several tests depend on the
 * order of their calls, because each call changes what the service holds for the next one.
 */
import { afterEach, expect, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { getKnowledgeBaseAsset } from './asset';
import * as client from './client';
import { KB_CODE_REBUILD_LIMIT, KB_SITE_ERROR_CODES } from './error-codes';
import {
  clearKnowledgeBaseOwnerScope,
  setKnowledgeBaseOwnerScope,
  withKnowledgeBaseOwner,
} from './owner-scope';
import { getKnowledgeBaseSourceOrigin } from './source-origin';
import { rebuildKnowledgeBaseFromFilesWithProgress, uploadKnowledgeBaseFilesWithProgress } from './uploads';

const service = testService({ as: 'complete' });
// The owner is kept on the global object and in `sessionStorage`. Left in place, it would be added
// to the requests of the next test.
afterEach(clearKnowledgeBaseOwnerScope);

const PAGE = '/wiki/公司介绍.md';
const PICTURE = '/src/landeng.example/images/ld-210.png';
const SECOND = 1000;

test('every read call returns typed records', async () => {
  const { data: overview } = (await client.getKnowledgeBaseOverview()) as { data: { nav: unknown[] } };
  expect(overview).toMatchObject({ onboarding: 'ready', latestTask: { status: 'succeeded' } });
  expect(overview.nav.length).toBeGreaterThan(24);
  const { data: page } = (await client.getKnowledgeBasePage('/wiki/产品/主推产品.md')) as { data: object };
  // The keys of `assetUrls` have no leading slash, hence `slice(1)`: "/src/…" is looked up as
  // "src/…".
  expect(page).toMatchObject({ title: '主推产品', assetUrls: { [PICTURE.slice(1)]: expect.any(String) } });

  const found = await client.searchKnowledgeBase({ q: '最小起订量是多少', scope: 'pages', limit: 1 });
  expect(found).toMatchObject({ data: { items: [{ snippet: expect.stringContaining('**最小起订量') }] } });
  const others = await Promise.all([
    client.getKbAudiencePresets(),
    client.getKbRebuildQuota(),
    client.getKnowledgeBaseStatus(),
    client.getKnowledgeBaseSites(),
    client.getKnowledgeBaseTasks(2, 1),
    client.getKnowledgeBaseQuota(),
    client.renameKnowledgeBase('澜灯'),
  ]);
  // One failed call among them is enough to fail the test. The rename is part of the list, and the
  // overview read next must show the new name.
  expect(others.map(({ success }) => success)).not.toContain(false);
  expect(await client.getKnowledgeBaseOverview()).toMatchObject({
    data: { binding: { displayName: '澜灯' } },
  });
  expect((await getKnowledgeBaseAsset(PICTURE))?.size).toBeGreaterThan(100);
  expect(await getKnowledgeBaseAsset('/src/nothing.png')).toBeNull();
});

test('restores an earlier version of a page and of the whole knowledge base', async () => {
  // Returns the error text after a failure, so that a failed reading shows up as a wrong text in
  // the comparisons.
  const text = async () => {
    const answer = await client.getKnowledgeBasePage(PAGE);
    return answer.success ? answer.data.content : answer.error;
  };
  const current = await text();
  const { data } = (await client.getKnowledgeBaseFileVersions(PAGE)) as {
    data: { versions: { id: string }[] };
  };
  // With an empty list the id becomes an empty string, and the test fails at the checks below
  // instead of throwing here.
  const versionId = data.versions.at(-1)?.id ?? '';
  const first = await client.getKnowledgeBaseFileVersionContent({ path: PAGE, versionId });
  await client.restoreKnowledgeBaseFileVersion(PAGE, versionId);
  // If the old version could not be read, the right side is `false`, which no text equals.
  expect(await text()).toBe(first.success && first.data.markdown);
  expect(await text()).not.toBe(current);

  const revisions = await client.getKnowledgeBaseVersions();
  // Revisions come newest first. Entry 0 is the restoration just made and entry 1 the state before
  // it, so restoring entry 1 must bring back `current`.
  const before = revisions.success ? revisions.data.items[1] : undefined;
  expect(before?.restorable).toBe(true);
  expect(await client.restoreKnowledgeBaseVersion(before?.id ?? '')).toMatchObject({ success: true });
  expect(await text()).toBe(current);
});

test('uploads files with their folder paths and adds them to the knowledge base', async () => {
  const file = new File(['Our MOQ is 250'], 'terms.txt', { type: 'text/plain' });
  const sent: number[] = [];
  const upload = await uploadKnowledgeBaseFilesWithProgress([file], ['docs/terms.txt'], ({ loaded }) =>
    sent.push(loaded),
  );
  expect(sent.length).toBeGreaterThan(0);
  const uploadId = (upload.success && upload.data.uploadId) || '';
  const task = await client.enrichKnowledgeBase(uploadId);
  expect(task).toMatchObject({ success: true, data: { mode: 'enrich' } });
  // An upload can be used once: the first call has consumed its id.
  expect(await client.enrichKnowledgeBase(uploadId)).toMatchObject({ success: false, status: 404 });
  // The clock has not moved, so the first task is still running and a rebuild conflicts with it.
  expect(await rebuildKnowledgeBaseFromFilesWithProgress([file])).toMatchObject({ conflict: true });
  // Lets the task finish. Only then can the file be read, under the folder path given with the
  // upload.
  service.clock.advance(60 * SECOND);
  expect(await client.getKnowledgeBasePage('/src/uploads/docs/terms.txt')).toMatchObject({
    data: { content: 'Our MOQ is 250' },
  });

  service.faults.add({ path: '/kb/uploads', offline: true });
  expect(await uploadKnowledgeBaseFilesWithProgress([file])).toMatchObject({
    error: '上传中断，请重试',
    networkError: true,
  });
});

test('a failure carries error code, reason and details', async () => {
  expect(await client.addKnowledgeBaseSite('confirm.example')).toMatchObject({
    errorCode: KB_SITE_ERROR_CODES.needsConfirm,
    details: { confirmToken: expect.any(String) },
  });
  expect(await client.rebuildKnowledgeBase('landeng.example')).toMatchObject({
    data: { task: { mode: 'build' } },
  });
  // Ends the first rebuild, so that the second is refused because of the limit and not because a
  // task is running.
  service.clock.advance(60 * SECOND);
  expect(await client.rebuildKnowledgeBase('landeng.example')).toMatchObject({
    success: false,
    errorCode: KB_CODE_REBUILD_LIMIT,
    reason: 'rebuild_limit',
  });
  service.faults.add({ path: '/kb/build', offline: true, times: 1 });
  // A lost connection must not be taken for a build that is already running.
  expect(await client.buildKnowledgeBase('a.example')).toMatchObject({ networkError: true, conflict: false });
  // A list takes precedence over the single address. Its entries are trimmed and blank ones
  // dropped, so one address remains and "a.example" is not sent.
  expect(await client.buildKnowledgeBase('a.example', 24, [' ', ' landeng.example '])).toBeDefined();
  expect(service.sent('POST /kb/build').at(-1)).toEqual({ urls: ['landeng.example'], maxPages: 24 });
});

test('source origins: failures are not cached, cached ones are not shared between users', async () => {
  // Had the first failure been cached, the second reading would return null as well.
  service.faults.add({ path: '/kb/source-origin', offline: true, times: 1 });
  expect(await getKnowledgeBaseSourceOrigin(PICTURE)).toBeNull();
  const origin = 'https://landeng.example/images/ld-210.png';
  expect(await getKnowledgeBaseSourceOrigin(PICTURE)).toBe(origin);
  // The same path was just cached for the previous user; a shared cache would return that origin
  // here.
  service.signIn('newcomer');
  expect(await getKnowledgeBaseSourceOrigin(PICTURE)).toBeNull();
});

test("adds another owner's id to requests and uploads only while one is set", async () => {
  // Null and undefined parameters are dropped. With no owner nothing is left, and the result is
  // undefined, not an empty object.
  expect(withKnowledgeBaseOwner({ path: null, limit: undefined })).toBeUndefined();
  setKnowledgeBaseOwnerScope({ userId: ' u-quota ' });
  expect(withKnowledgeBaseOwner({ path: 'a' })).toEqual({ path: 'a', ownerUserId: 'u-quota' });
  await uploadKnowledgeBaseFilesWithProgress([new File(['a'], 'a.txt')]);
  expect(service.requests.at(-1)).toMatchObject({ path: '/kb/uploads', query: 'ownerUserId=u-quota' });
  // A blank id counts as no owner and clears the global value. The lookup then falls back to
  // `sessionStorage`, where broken JSON must also mean no owner instead of throwing.
  setKnowledgeBaseOwnerScope({ userId: ' ' });
  sessionStorage.setItem('sable-wren:kb-owner-scope', '{');
  expect(withKnowledgeBaseOwner()).toBeUndefined();
});

test('accepts a company name sent as a number', async () => {
  const body = { data: { binding: { displayName: 1688 }, kb: { title: 1688 } } };
  // Replaces the service's answer with a body that has numbers for both names; the `text` reader
  // turns 1688 into "1688".
  service.faults.add({ path: '/kb/overview', body });
  expect(await client.getKnowledgeBaseOverview()).toMatchObject({
    data: { binding: { displayName: '1688' }, kb: { title: '1688' } },
  });
});
