import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { companyIds } from './company-ids';

/** What is still to be done with companies that have joined a pool: nothing else on the screen could do it. */
export type Unfinished = 'unstarted' | 'unremoved';

const keyOf = (agentId: number, deed: Unfinished) => `sw.outreach.${deed}_${agentId}`;
/** How many starts are under way in this window, by assistant. */
const underWay = new Map<number, number>();
const countStart = (agentId: number, change: 1 | -1) =>
  underWay.set(agentId, (underWay.get(agentId) ?? 0) + change);

function read(agentId: number, deed: Unfinished): number[] {
  try {
    const ids: unknown = JSON.parse(readItemSync('localStorage', keyOf(agentId, deed)) ?? '[]');
    return Array.isArray(ids) ? companyIds(ids) : [];
  } catch {
    return [];
  }
}
const write = (agentId: number, deed: Unfinished, ids: readonly number[]): void =>
  writeItemSync('localStorage', keyOf(agentId, deed), ids.length ? JSON.stringify(ids) : null);

export const noteUnfinished = (agentId: number, deed: Unfinished, ids: readonly number[]): void =>
  write(agentId, deed, [...new Set([...read(agentId, deed), ...ids])]);
export const forgetUnfinished = (agentId: number, deed: Unfinished, ids: readonly number[]): void =>
  write(
    agentId,
    deed,
    read(agentId, deed).filter((id) => !ids.includes(id)),
  );

type Work<Result> = () => Promise<Result>;
/** Held by the window that starts companies of an assistant, and gone with it. Old browsers have no locks. */
const hold = <Result>(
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
          // A page that may not store anything is refused them.
          if (error instanceof DOMException && error.name === 'SecurityError') return work(true);
          throw error;
        })
    : work(true);
/** Nothing is left behind as long as another window is still at work on it: its companies would be started twice. */
export const unlessAtWorkElsewhere = <Result>(agentId: number, work: Work<Result>): Promise<Result | null> =>
  hold<Result | null>(agentId, 'exclusive', async (isHeld) => (isHeld ? work() : null));

/** Notes on the device which companies are being started: after a crash they would wait in the pool for ever. */
export async function whileStarting<Result>(
  agentId: number,
  ids: readonly number[],
  start: Work<Result>,
): Promise<Result> {
  noteUnfinished(agentId, 'unstarted', ids);
  countStart(agentId, 1);
  try {
    return await hold(agentId, 'shared', start);
  } finally {
    countStart(agentId, -1);
    forgetUnfinished(agentId, 'unstarted', ids);
  }
}

/** Those that an earlier attempt has left behind. */
export const leftUnfinished = (agentId: number, deed: Unfinished): number[] =>
  underWay.get(agentId) ? [] : read(agentId, deed);
