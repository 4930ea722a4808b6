import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { takeLock } from '@/platform/window-locks';

/** The name of both the lock for starting runs of an agent and the stored entry for its last run. */
const keyOf = (agentId: number) => `sw.agent-run.${agentId}`;
/** The chat of the last run that this device has started, and its message, which tells it from earlier runs: "103 6f1c…". */
const readLastRun = (agentId: number) => readItemSync('localStorage', keyOf(agentId));

export const storeRun = (agentId: number, chatId: number, messageId: string): void =>
  writeItemSync('localStorage', keyOf(agentId), `${chatId} ${messageId}`);

/** This window's turn, which lasts until `release` is called, or the chat of the run that another window has just started. */
type Turn = { release: () => void; startedChatId?: undefined } | { startedChatId: number };

/** Waits while another window of this device is starting a run of the agent. */
export async function takeTurn(agentId: number): Promise<Turn> {
  const before = readLastRun(agentId);
  const release = await takeLock(keyOf(agentId));
  const lastRun = readLastRun(agentId);
  if (lastRun === null || lastRun === before) return { release };
  release();
  return { startedChatId: Number.parseInt(lastRun, 10) };
}
