import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { toValidIds } from './valid-ids';

/** What remains to be done with companies added to a pool: start them, or remove them after a failed start. */
export type Unfinished = 'unstarted' | 'unremoved';

const storageKeyOf = (agentId: number, task: Unfinished) => `sw.outreach.${task}_${agentId}`;

function read(agentId: number, task: Unfinished): number[] {
  try {
    const ids: unknown = JSON.parse(readItemSync('localStorage', storageKeyOf(agentId, task)) ?? '[]');
    return Array.isArray(ids) ? toValidIds(ids) : [];
  } catch {
    return [];
  }
}
const write = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  writeItemSync('localStorage', storageKeyOf(agentId, task), ids.length ? JSON.stringify(ids) : null);

export const addUnfinished = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  write(agentId, task, [...new Set([...read(agentId, task), ...ids])]);
export const removeUnfinished = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  write(
    agentId,
    task,
    read(agentId, task).filter((id) => !ids.includes(id)),
  );

/**
 * Runs the work while a lock shows other windows that companies of an assistant are being started. `isGranted` is false if the lock
 * of another window prevents this one. Browsers release the lock even if the window is closed.
 */
async function withStartLock<Result>(
  agentId: number,
  mode: LockMode,
  work: (isGranted: boolean) => Promise<Result>,
): Promise<Result> {
  // Older browsers have no locks.
  if (!('locks' in navigator)) return work(true);
  const name = `sw.outreach.starting_${agentId}`;
  try {
    return await navigator.locks.request(name, { mode, ifAvailable: true }, (lock) => work(lock !== null));
  } catch (error) {
    // Browsers deny locks to pages without storage access.
    if (error instanceof DOMException && error.name === 'SecurityError') return work(true);
    throw error;
  }
}

/** Runs the work only if no other window is starting companies, which would be started twice. */
export const runIfNotStartingElsewhere = <Result>(
  agentId: number,
  work: () => Promise<Result>,
): Promise<Result | null> =>
  withStartLock<Result | null>(agentId, 'exclusive', async (isGranted) => (isGranted ? work() : null));

/** Number of running starts in this window, by assistant. */
const runningStarts = new Map<number, number>();
const countStart = (agentId: number, change: 1 | -1) =>
  runningStarts.set(agentId, (runningStarts.get(agentId) ?? 0) + change);

/** Records on the device which companies are being started, so that they can be resumed after a crash. */
export async function trackStart<Result>(
  agentId: number,
  ids: readonly number[],
  start: () => Promise<Result>,
): Promise<Result> {
  addUnfinished(agentId, 'unstarted', ids);
  countStart(agentId, 1);
  try {
    return await withStartLock(agentId, 'shared', start);
  } finally {
    countStart(agentId, -1);
    removeUnfinished(agentId, 'unstarted', ids);
  }
}

/** Companies left by an interrupted attempt. None while this window starts some, since those are recorded too. */
export const readUnfinished = (agentId: number, task: Unfinished): number[] =>
  runningStarts.get(agentId) ? [] : read(agentId, task);
