import { beforeEachRequest, remove, type World } from '../../core';
import type { KbSiteProgress } from '@/knowledge-base/api/records';
import { accounts } from '../../account/seed';
import { bookPoints } from '../../credit/ledger';
import { entitlementsOf, extendMembership, MEMBER_TYPES } from '../../credit/membership';
import { baseOf } from '../knowledge-base';
import { commit } from '../commit';
import { filesOf } from '../files';
import type { KbTask } from '../records';
import { kbSites, kbTasks } from '../seed';
import { siteKey } from '../sites/address';
import { addSite } from '../sites/sites';
import { EXAMPLE_DOCUMENTS } from './example';
import { findChanges } from './find-changes';
import { kbBuilds, PUBLISHED_AT, READ_AT, stageAt, timeOf, WRITING_SECONDS, type KbBuild } from './progress';

const iso = (time: number) => new Date(time).toISOString();

/** Sites are read one after another. Pages are counted only for the slow site, which exists to show this; no site is really read. */
const progressOf = ({ sites, slowness }: KbBuild, passed: number): KbSiteProgress[] =>
  sites.map(({ url, allocated, reason }, index) => {
    const share = Math.min(1, Math.max(0, passed * sites.length - index));
    if (reason && share > 0) return { url, allocated, used: 0, status: 'failed', reason };
    const status = share === 1 ? 'done' : share > 0 ? 'running' : 'pending';
    return { url, allocated, used: slowness > 1 ? Math.round(allocated * share) : 0, status };
  });

function progressAt(build: KbBuild, passed: number) {
  const sites = progressOf(build, passed);
  const pages = sites.reduce((sum, { used }) => sum + (used ?? 0), 0);
  return { sites, collected: build.files.length ? Math.round(build.files.length * passed) : pages };
}

/** The current state of a task. */
export function currentTask(world: World, task: KbTask): KbTask {
  const build = world.get(kbBuilds).find(({ taskId }) => taskId === task.taskId);
  if (!build) return task;
  const now = world.clock.now();
  const { stage, passed } = stageAt(build, now);
  const readShare = stage === 'collect' ? passed : stage === 'publish' || stage === 'synthesize' ? 1 : 0;
  return {
    ...task,
    status: stage === 'created' ? 'created' : stage === 'queued' ? 'pending' : 'running',
    stage,
    updatedAt: iso(now),
    ...progressAt(build, readShare),
  };
}

/** Grants the membership for a first knowledge base. */
function grantGift(world: World, user_id: string): void {
  const base = baseOf(world, user_id);
  const account = world.get(accounts).find((one) => one.user_id === user_id);
  if (!base || base.gifted || !account || account.org_status === 'active') return;
  base.gifted = true;
  const member_type = entitlementsOf(world, user_id).current?.member_type ?? MEMBER_TYPES.basic;
  extendMembership(world, user_id, { member_type, months: 0, days: 5 });
  bookPoints(world, { user_id, operation: '建立企业档案奖励', points: 300 });
}

interface Step {
  at: number;
  /** Returns "done" when the build has ended. */
  run: (world: World, build: KbBuild, task: KbTask, time: string) => void | 'done';
}

function finishTask(build: KbBuild, task: KbTask, time: string, changes: Partial<KbTask> = {}): 'done' {
  Object.assign(task, {
    status: build.sites.some(({ reason }) => reason) ? 'partial' : 'succeeded',
    stage: 'done',
    ...progressAt(build, 1),
    updatedAt: time,
    finishedAt: time,
    ...changes,
  });
  return 'done';
}

const STEPS: readonly Step[] = [
  {
    at: READ_AT,
    run(world, build, task, time) {
      const { sites, files, user_id } = build;
      for (const site of world.ownedBy(kbSites, user_id)) {
        const result = sites.find(({ url }) => siteKey(url) === siteKey(site.url));
        if (result)
          Object.assign(site, result.reason ? { status: 'failed' } : { status: 'ok', lastCrawledAt: time });
      }
      if (!files.length && sites.every(({ reason }) => reason))
        return finishTask(build, task, time, {
          status: 'failed',
          stage: 'collect',
          message: '官网打不开，请检查网址后重试',
        });
      if (files.length && !findChanges(world, build).length)
        return finishTask(build, task, time, { noop: true, message: '内容与已有资料相同' });
      return undefined;
    },
  },
  {
    at: PUBLISHED_AT,
    run(world, build, task, time) {
      const { user_id, kind, taskId, target, files } = build;
      const changes = findChanges(world, build);
      // Each file has its page.
      task.message = files.length
        ? `整理了 ${changes.length / 2} 个文件`
        : '本地演示不会读取网站，只放示例页面';
      commit(world, user_id, { kind, summary: task.message, changes, taskId }, time);
      if (target) replaceSites(world, user_id, target, time);
      const base = baseOf(world, user_id);
      if (base) base.ready = true;
    },
  },
  // The documents are written one after another. Existing ones are kept, since the user may have edited them.
  ...EXAMPLE_DOCUMENTS.map((document, index): Step => ({
    at: PUBLISHED_AT + (index + 1) * WRITING_SECONDS,
    run(world, { user_id, kind, taskId }, _task, time) {
      if (!filesOf(world, user_id).some(({ path }) => path === document.path))
        commit(world, user_id, { kind, summary: '', changes: [document], taskId }, time);
    },
  })),
  {
    at: PUBLISHED_AT + EXAMPLE_DOCUMENTS.length * WRITING_SECONDS,
    run(world, build, task, time) {
      grantGift(world, build.user_id);
      return finishTask(build, task, time);
    },
  },
];

/** Replaces all sites with the new one. */
function replaceSites(world: World, user_id: string, url: string, time: string): void {
  const base = baseOf(world, user_id);
  if (base) base.websiteUrl = url;
  remove(world.get(kbSites), (site) => site.user_id === user_id);
  Object.assign(addSite(world, user_id, url), { status: 'ok', lastCrawledAt: time });
}

/** Runs all steps that are due. Returns true when the build has ended. */
function runDueSteps(world: World, build: KbBuild): boolean {
  for (let step = STEPS[build.steps]; step; step = STEPS[build.steps]) {
    const time = timeOf(build, step.at);
    if (time > world.clock.now()) return false;
    const task = world.get(kbTasks).find(({ taskId }) => taskId === build.taskId);
    build.steps += 1;
    world.changes += 1;
    if (!task || step.run(world, build, task, iso(time)) === 'done') return true;
  }
  return true;
}

beforeEachRequest((world) => {
  const builds = world.get(kbBuilds);
  const running = builds.filter((build) => !runDueSteps(world, build));
  if (running.length < builds.length) world.set(kbBuilds, running);
});
