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

/** They have joined a pool, or may have, and could be neither started nor taken out again. */
export const noteUnstarted = (agentId: number, ids: readonly number[]): void =>
  write(agentId, [...new Set([...read(agentId), ...ids])]);
export const forgetUnstarted = (agentId: number, ids: readonly number[]): void =>
  write(
    agentId,
    read(agentId).filter((id) => !ids.includes(id)),
  );

/**
 * Notes on the device which companies have joined a pool and are being started. One that has joined can be started by nothing
 * else on the screen: after a crash it would wait there for ever.
 */
export async function whileStarting<Result>(
  agentId: number,
  ids: readonly number[],
  start: () => Promise<Result>,
): Promise<Result> {
  noteUnstarted(agentId, ids);
  underWay.add(agentId);
  try {
    return await start();
  } finally {
    underWay.delete(agentId);
    forgetUnstarted(agentId, ids);
  }
}

/** Those that an earlier start of the client has left behind. */
export const leftUnstarted = (agentId: number): number[] => (underWay.has(agentId) ? [] : read(agentId));
