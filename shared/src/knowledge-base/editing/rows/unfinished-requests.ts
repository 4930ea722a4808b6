import type { EditRow, UserRow } from './row';

/** Whether the changes of a request can only be saved in a new conversation. */
const needsNewChat = (outcome: readonly EditRow[]): boolean =>
  outcome.some((row) => row.kind === 'commit' && row.action === 'new-chat');

/** Returns the requests whose changes the assistant has not saved. Interrupted ones only until the next request. */
export function unfinishedRequests(
  rows: readonly EditRow[],
  isRunning: boolean,
): { request: UserRow; needsNewChat: boolean }[] {
  const starts = rows.flatMap((row, index) => (row.kind === 'user' && row.seq !== undefined ? index : []));
  return starts.flatMap((start, position) => {
    const outcome = rows.slice(start + 1, starts[position + 1]);
    const request = rows[start] as UserRow;
    if (needsNewChat(outcome)) return { request, needsNewChat: true };
    // The turn ends shortly after its changes have been saved.
    const isSaved = outcome.some((row) => row.kind === 'commit' && row.status === 'committed');
    if (isSaved || position < starts.length - 1) return [];
    // A complete answer may have followed a failed attempt.
    const last = outcome.findLast(
      (row) => row.kind === 'notice' || (row.kind === 'assistant' && !row.streaming),
    );
    return isRunning || last?.kind === 'notice' ? { request, needsNewChat: false } : [];
  });
}
