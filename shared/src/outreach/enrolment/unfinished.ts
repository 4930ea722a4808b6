import { FOREVER_MS, unansweredRequests } from '@/core/http/unanswered-requests';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { toValidIds } from './valid-ids';

/** What remains to be done with companies added to a pool: start them, or remove them after a failed start. */
export type Unfinished = 'unstarted' | 'unremoved';

/** The scope under which the companies are remembered. After signing out, they are still known when the user signs in again. */
const scopeOf = (agentId: number, task: Unfinished) => `${task} ${agentId}`;

export const addUnfinished = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  void unansweredRequests.begin(scopeOf(agentId, task), ids.map(String), { ms: FOREVER_MS });
export const removeUnfinished = (agentId: number, task: Unfinished, ids: readonly number[]): void =>
  unansweredRequests.forgetItems(scopeOf(agentId, task), ids.map(String));

/** Takes over what versions until 1.5.131 have stored. Can be removed in February 2027. */
function adoptOlder(agentId: number, task: Unfinished): void {
  const key = `sw.outreach.${task}_${agentId}`;
  const ids = readItemSync('localStorage', key)?.match(/\d+/g);
  if (!ids) return;
  addUnfinished(agentId, task, ids.map(Number));
  writeItemSync('localStorage', key, null);
}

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
export function readUnfinished(agentId: number, task: Unfinished): number[] {
  if (runningStarts.get(agentId)) return [];
  adoptOlder(agentId, task);
  return toValidIds(unansweredRequests.of(scopeOf(agentId, task)).flatMap(({ items }) => items));
}
