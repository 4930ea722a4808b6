import { ACCOUNTS } from '../../account/seed';
import { findOr404, HttpError, json, MINUTE, pageOf, remove, routes } from '../../core';
import type { Call, World } from '../../core';
import { baseOf, requireBase, UNNAMED } from '../knowledge-base';
import { ownerOf } from '../files';
import type { KbUploadedFile } from '../records';
import { kbRebuilds, kbUploads, knowledgeBases } from '../seed';
import { siteKey, withScheme } from '../sites/address';
import { COOLING, assertValidAddress, problemOf } from '../sites/simulated-problems';
import { isRegistered, MAX_SITES, addSite } from '../sites/sites';
import { rebuildQuotaOf } from './rebuild-quota';
import { assertNotBuilding, taskBody, startBuild, tasksOf } from './start';

const acceptedResponse = (data: unknown) => json({ data }, 202);
const MEGABYTE = 1024 * 1024;
const UPLOAD_LIFETIME = 10 * MINUTE;

/** Members of this account's organisation have used up their storage. */
export const isStorageFull = (owner: string): boolean => owner === ACCOUNTS.quota.user_id;
function assertHasSpace(owner: string): void {
  if (isStorageFull(owner)) throw new HttpError(403, '档案空间已用完，暂时不能再整理或补充');
}

function ensureBase(world: World, user_id: string, displayName: string, websiteUrl: string | null): void {
  if (!baseOf(world, user_id))
    world.get(knowledgeBases).push({ user_id, displayName, websiteUrl, ready: false, gifted: false });
}

/** The default name of a company, taken from its domain. */
function nameFrom(url: string): string {
  const [name = ''] = siteKey(url).split('.');
  return name.charAt(0).toUpperCase() + name.slice(1);
}

function build(call: Call) {
  const { world } = call;
  const owner = ownerOf(call);
  const input = call.list('urls').length ? call.list('urls') : [call.text('url')];
  const urls = input.map(withScheme);
  for (const url of urls) assertValidAddress(url);
  assertNotBuilding(world, owner);
  assertHasSpace(owner);
  if (urls.length > MAX_SITES) throw new HttpError(400, '一份企业档案最多 5 个来源站点', 52156);
  if (new Set(urls.map(siteKey)).size < urls.length)
    throw new HttpError(400, '有两个网址是同一个站', 400, { reason: 'duplicate_input' });

  const base = baseOf(world, owner);
  const maxPages = call.number('maxPages', 24);
  if (base?.ready && base.websiteUrl) {
    if (!urls.every((url) => isRegistered(world, owner, url))) {
      if (call.text('url'))
        throw new HttpError(409, '已绑定另一个官网', 52138, { boundUrl: base.websiteUrl });
      throw new HttpError(400, '这个网址还没添加成来源站点', 52163);
    }
    return acceptedResponse(startBuild(world, owner, { kind: 'supplement', urls, maxPages }));
  }
  const skipped = urls.flatMap((url) => {
    const problem = problemOf(url);
    return problem ? [{ url, reason: problem.reason, message: problem.text }] : [];
  });
  const usable = urls.filter((url) => !problemOf(url));
  const [main] = usable;
  if (!main) throw new HttpError(400, '这些网站都没能加入企业档案', 52159, { skipped });
  ensureBase(world, owner, nameFrom(main), main);
  if (base && !base.websiteUrl) base.websiteUrl = main;
  for (const url of usable) if (!isRegistered(world, owner, url)) addSite(world, owner, url);
  return acceptedResponse(
    startBuild(world, owner, { kind: base?.ready ? 'supplement' : 'build', urls: usable, maxPages }),
  );
}

/** Counts a rebuild. Throws with the time of the next possible one when the quota is used up. */
function countRebuild(world: World, owner: string): void {
  assertNotBuilding(world, owner);
  const quota = rebuildQuotaOf(world, owner);
  const { resetsAt } = quota;
  if (resetsAt)
    throw new HttpError(429, '重新构建次数已用完', 52146, { reason: 'rebuild_limit', quota, resetsAt });
  world.get(kbRebuilds).push({ user_id: owner, at: world.time() });
}

function rebuild(call: Call) {
  const { world } = call;
  const owner = ownerOf(call);
  const url = withScheme(call.text('websiteUrl'));
  const base = requireBase(world, owner);
  assertValidAddress(url);
  if (siteKey(url) === COOLING)
    throw new HttpError(429, '这个网址刚刚没抓成功', 52147, {
      reason: 'site_cooldown',
      retryAfterSeconds: 45,
    });
  if (problemOf(url)) throw new HttpError(400, '这个网址不能用', 52131);
  countRebuild(world, owner);
  const isNew = siteKey(url) !== siteKey(base.websiteUrl ?? '');
  const task = startBuild(world, owner, { kind: 'rebuild', urls: [url], ...(isNew ? { target: url } : {}) });
  return acceptedResponse({ task, quota: rebuildQuotaOf(world, owner) });
}

/** The files of a form with their relative paths in the uploaded folder. */
async function filesIn(call: Call): Promise<KbUploadedFile[]> {
  const { files, texts } = await call.form();
  const paths = JSON.parse(texts('paths')[0] ?? '[]') as string[];
  if (!files.length) throw new HttpError(400, '请选择文件');
  if (files.some(({ size }) => size > 25 * MEGABYTE)) throw new HttpError(413, '单个文件不能超过 25MB');
  return Promise.all(
    files.map(async (file, index) => ({
      path: (paths[index] ?? file.name)
        .split('/')
        .filter((name) => name && !/^\.+$/.test(name))
        .join('/'),
      mime: file.type || 'application/octet-stream',
      content: new Uint8Array(await file.arrayBuffer()),
    })),
  );
}

export default routes((on) => {
  on.post('/kb/build', build);
  on.post('/kb/rebuild', rebuild);
  on.get('/kb/rebuild/quota', (call) => ({ data: rebuildQuotaOf(call.world, ownerOf(call)) }));
  on.post('/kb/rebuild/upload', async (call) => {
    const { world } = call;
    const owner = ownerOf(call);
    requireBase(world, owner);
    const files = await filesIn(call);
    countRebuild(world, owner);
    const { taskId } = startBuild(world, owner, { kind: 'rebuild', files });
    return acceptedResponse({ taskId, quota: rebuildQuotaOf(world, owner) });
  });

  on.post('/kb/uploads', async (call) => {
    const { world } = call;
    const owner = ownerOf(call);
    assertHasSpace(owner);
    const id = `kb-upload-${world.nextId('kb-upload')}`;
    world.get(kbUploads).push({ id, user_id: owner, created_at: world.time(), files: await filesIn(call) });
    return json({ data: { uploadId: id } }, 201);
  });
  on.post('/kb/enrich', (call) => {
    const { world } = call;
    const owner = ownerOf(call);
    const uploads = world.get(kbUploads);
    remove(uploads, ({ created_at }) => Date.parse(created_at) <= world.clock.now() - UPLOAD_LIFETIME);
    const own = world.ownedBy(kbUploads, owner);
    const upload = findOr404(own, call.text('uploadId'), '上传的文件已过期，请重新上传');
    assertNotBuilding(world, owner);
    ensureBase(world, owner, UNNAMED, null);
    remove(uploads, (one) => one === upload);
    const folder = call.text('targetFolder');
    const files = upload.files.map((file) => ({
      ...file,
      path: folder ? `${folder}/${file.path}` : file.path,
    }));
    return acceptedResponse(startBuild(world, owner, { kind: 'upload', files }));
  });

  on.get('/kb/tasks', (call) => {
    const tasks = tasksOf(call.world, ownerOf(call));
    return { data: { items: pageOf(call, tasks, 20).items.map((task) => taskBody(call.world, task)) } };
  });
  on.get('/kb/status', (call) => {
    const tasks = tasksOf(call.world, ownerOf(call));
    const requested = call.query.get('taskId');
    const task = requested
      ? tasks.find(({ taskId }) => taskId === requested)
      : tasks.find((one) => !one.revisionOnly);
    if (!task) throw new HttpError(404, '没有这次整理');
    return { data: taskBody(call.world, task) };
  });
  on.get('/kb/quota', (call) => ({ data: { exhausted: isStorageFull(ownerOf(call)) } }));
});
