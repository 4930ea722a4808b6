import { readNote, writeNote } from '@/core/storage/page-stores';
import { companyIds } from './company-ids';

const keyOf = (agentId: number) => `sw.outreach.unstarted_${agentId}`;
/** Assistants with which this window is at work. */
const underWay = new Set<number>();

function read(agentId: number): number[] {
  try {
    const ids: unknown = JSON.parse(readNote('localStorage', keyOf(agentId)) ?? '[]');
    return Array.isArray(ids) ? companyIds(ids) : [];
  } catch {
    return [];
  }
}
const write = (agentId: number, ids: readonly number[]): void =>
  writeNote('localStorage', keyOf(agentId), ids.length ? JSON.stringify(ids) : null);

/**
 * Notes on the device which companies have joined a pool and are being started. One that has joined can be started by nothing
 * else on the screen: after a crash it would wait there for ever.
 */
export async function whileStarting<Result>(
  agentId: number,
  ids: readonly number[],
  start: () => Promise<Result>,
): Promise<Result> {
  write(agentId, [...new Set([...read(agentId), ...ids])]);
  underWay.add(agentId);
  try {
    return await start();
  } finally {
    underWay.delete(agentId);
    write(
      agentId,
      read(agentId).filter((id) => !ids.includes(id)),
    );
  }
}

/** Those that an earlier start of the client has left behind. */
export const leftUnstarted = (agentId: number): number[] => (underWay.has(agentId) ? [] : read(agentId));
