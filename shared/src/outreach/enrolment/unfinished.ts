import { readNote, writeNote } from '@/core/storage/page-stores';
import { companyIds } from './company-ids';

/** What is still to be done with companies that have joined a pool: nothing else on the screen could do it. */
export type Unfinished = 'unstarted' | 'unremoved';

const keyOf = (agentId: number, deed: Unfinished) => `sw.outreach.${deed}_${agentId}`;
/** Assistants with which this window is at work. */
const underWay = new Set<number>();

function read(agentId: number, deed: Unfinished): number[] {
  try {
    const ids: unknown = JSON.parse(readNote('localStorage', keyOf(agentId, deed)) ?? '[]');
    return Array.isArray(ids) ? companyIds(ids) : [];
  } catch {
    return [];
  }
}
const write = (agentId: number, deed: Unfinished, ids: readonly number[]): void =>
  writeNote('localStorage', keyOf(agentId, deed), ids.length ? JSON.stringify(ids) : null);

export const noteUnfinished = (agentId: number, deed: Unfinished, ids: readonly number[]): void =>
  write(agentId, deed, [...new Set([...read(agentId, deed), ...ids])]);
export const forgetUnfinished = (agentId: number, deed: Unfinished, ids: readonly number[]): void =>
  write(
    agentId,
    deed,
    read(agentId, deed).filter((id) => !ids.includes(id)),
  );

/** Notes on the device which companies are being started: after a crash they would wait in the pool for ever. */
export async function whileStarting<Result>(
  agentId: number,
  ids: readonly number[],
  start: () => Promise<Result>,
): Promise<Result> {
  noteUnfinished(agentId, 'unstarted', ids);
  underWay.add(agentId);
  try {
    return await start();
  } finally {
    underWay.delete(agentId);
    forgetUnfinished(agentId, 'unstarted', ids);
  }
}

/** Those that an earlier attempt has left behind. */
export const leftUnfinished = (agentId: number, deed: Unfinished): number[] =>
  underWay.has(agentId) ? [] : read(agentId, deed);
