import type { World } from '../core';
import { kbFiles, kbRevisions, kbTasks } from './seed';
import { writeChanges, type Commit } from './write-changes';

/** Changes a knowledge base. All changes go through this function, so that files, versions, revisions and task list agree. */
export const commit = (world: World, owner: string, change: Commit, time = world.time()) =>
  writeChanges(
    { files: world.get(kbFiles), revisions: world.get(kbRevisions), tasks: world.get(kbTasks) },
    owner,
    change,
    { time, newId: (kind) => `${kind}-${world.nextId(kind)}` },
  );
