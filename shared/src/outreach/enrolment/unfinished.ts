import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { toValidIds } from './valid-ids';

/**
 * The remaining task for companies added to a pool: start them, or remove them after a failed start. Part of the
 * storage key.
 */
export type Unfinished = 'unstarted' | 'unremoved';

const keyOf = (agentId: number, task: Unfinished) => `sw.outreach.${task}_${agentId}`;
/** Number of running starts in this window, by assistant. */
const runningStarts = new Map<number, number>();
const countStart = (agentId: number, change: 1 | -1) =>
  runningStarts.set(agentId, (runningStarts.get(agentId) ?? 0) + change);

function read(agentId: number, task: Unfinished): number[] {
  try {
    const ids: unknown = JSON.parse(readItemSync('localStorage', keyOf(agentId, task)) ?? '[]');
    return Array.isArray(ids) ? toValidIds(ids) : [];
  } catch {
    return [];
  }
}
const write = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  writeItemSync('localStorage', keyOf(agentId, task), ids.length ? JSON.stringify(ids) : null);

export const addUnfinished = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  write(agentId, task, [...new Set([...read(agentId, task), ...ids])]);
export const removeUnfinished = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  write(
    agentId,
    task,
    read(agentId, task).filter((id) => !ids.includes(id)),
  );

type Work<Result> = () => Promise<Result>;
/**
 * Takes a lock while a window starts an assistant's companies; released when the window closes. Older browsers have no
 * locks.
 */
const withStartLock = <Result>(
  agentId: number,
  mode: LockMode,
  work: (isHeld: boolean) => Promise<Result>,
): Promise<Result> =>
  'locks' in navigator
    ? navigator.locks
        .request(`sw.outreach.starting_${agentId}`, { mode, ifAvailable: true }, (lock) =>
          work(lock !== null),
        )
        .catch((error: unknown) => {
          // Browsers deny locks to pages without storage access.
          if (error instanceof DOMException && error.name === 'SecurityError') return work(true);
          throw error;
        })
    : work(true);
/** Runs the work only if no other window is starting companies, which would be started twice. */
export const runIfNotStartingElsewhere = <Result>(
  agentId: number,
  work: Work<Result>,
): Promise<Result | null> =>
  withStartLock<Result | null>(agentId, 'exclusive', async (isHeld) => (isHeld ? work() : null));

/** Records on the device which companies are being started, so that they can be resumed after a crash. */
export async function trackStart<Result>(
  agentId: number,
  ids: readonly number[],
  start: Work<Result>,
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

/** Companies left by an interrupted attempt. */
export const readUnfinished = (agentId: number, task: Unfinished): number[] =>
  runningStarts.get(agentId) ? [] : read(agentId, task);
