import type { EditRow } from './row';

/** Returns the text of the latest request if the assistant has not finished it, else null. */
export function unfinishedRequest(rows: readonly EditRow[], isRunning: boolean): string | null {
  const index = rows.findLastIndex(({ kind }) => kind === 'user');
  const request = rows[index];
  if (request?.kind !== 'user') return null;
  const outcome = rows.slice(index + 1);
  const needsNewChat = outcome.some((row) => row.kind === 'commit' && row.action === 'new-chat');
  // An answer may have followed a failed attempt.
  const isInterrupted =
    outcome.findLast(({ kind }) => kind === 'notice' || kind === 'assistant')?.kind === 'notice';
  return isRunning || request.seq === undefined || needsNewChat || isInterrupted ? request.text : null;
}
