import type { World } from '../core/world';
import type { KbRevision } from './records';
import { kbFiles, kbRevisions, kbTasks } from './seed';
import { write, type Commit } from './write';

/** The one way to change a knowledge base: files, versions, revision and task list then tell the same. */
export const commit = (
  world: World,
  owner: string,
  change: Commit,
  time = world.time(),
): KbRevision | undefined =>
  write(
    { files: world.get(kbFiles), revisions: world.get(kbRevisions), tasks: world.get(kbTasks) },
    owner,
    change,
    { time, newId: (kind) => `${kind}-${world.nextId(kind)}` },
  );
