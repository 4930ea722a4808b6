import type { KbTask as ShownTask } from '@/knowledge-base/api/records';
import { HttpError, type World } from '../../core';
import { pastTask, type KbRevision, type KbTask } from '../records';
import { kbRevisions, kbTasks } from '../seed';
import { hostOf, siteKey } from '../sites/address';
import { BROKEN, SLOW } from '../sites/simulated-problems';
import { kbBuilds, type KbBuild } from './progress';
import { currentTask } from './run-builds';

export const isBuilding = (world: World, owner: string): boolean =>
  world.get(kbBuilds).some(({ user_id }) => user_id === owner);

export function assertNotBuilding(world: World, owner: string, text = '正在整理中，请稍后再试'): void {
  if (isBuilding(world, owner)) throw new HttpError(409, text, 52132, { reason: 'build_in_progress' });
}

/** A revision as sent to the client. */
export const revisionBody = (revision: KbRevision) => ({
  ...revision,
  changedFiles: revision.items.length,
  hasVersionedFiles: revision.items.some(({ resourceType }) => resourceType === 'versioned_file'),
});

export function taskBody(world: World, task: KbTask): ShownTask {
  const revision = world.byId(kbRevisions, task.revision_id);
  return { ...currentTask(world, task), revision: revision ? revisionBody(revision) : null };
}

export const tasksOf = (world: World, owner: string): KbTask[] => world.ownedBy(kbTasks, owner).toReversed();

const isHost = (url: string, host: string) => siteKey(url) === host;

interface BuildRequest extends Pick<KbBuild, 'kind' | 'target'>, Partial<Pick<KbBuild, 'files'>> {
  urls?: string[];
  maxPages?: number;
}
/** Starts reading web sites or files; `run-builds.ts` continues the build as time passes. */
export function startBuild(
  world: World,
  user_id: string,
  { kind, urls = [], files = [], maxPages = 24, target }: BuildRequest,
): ShownTask {
  const task: KbTask = {
    ...pastTask(`kb-task-${world.nextId('kb-task')}`, user_id, world.time()),
    status: 'created',
    stage: 'created',
    mode: files.length ? 'enrich' : 'build',
    finishedAt: null,
    ...(target ? { rebuild: { mode: 'new_site', targetHost: hostOf(target), targetUrl: target } } : {}),
  };
  world.get(kbTasks).push(task);
  const allocated = Math.max(1, Math.floor(maxPages / Math.max(1, urls.length)));
  world.get(kbBuilds).push({
    taskId: task.taskId,
    user_id,
    kind,
    started_at: world.clock.now(),
    slowness: urls.some((url) => isHost(url, SLOW)) ? 60 : 1,
    sites: urls.map((url) => ({ url, allocated, ...(isHost(url, BROKEN) ? { reason: 'unreachable' } : {}) })),
    files,
    ...(target ? { target } : {}),
    steps: 0,
  });
  return taskBody(world, task);
}
