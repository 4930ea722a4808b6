import type { EditJournal } from '../journal/journal';
import type { SendTicket, TicketEvent } from '../request/send-ticket';
import type { EditRow, UserRow } from './row';

/** What the conversation shows of sent requests. */

interface Conversation {
  readonly journal: Pick<EditJournal, 'sessionId' | 'running'>;
  readonly rows: readonly EditRow[];
}

/** The request and its earlier versions, of which the service carries out only one. */
const versionsOf = (ticket: SendTicket): SendTicket[] => [
  ticket,
  ...(ticket.draft.returned ?? []).filter(({ id }) => id === ticket.id).flatMap(versionsOf),
];

/**
 * The version of the request that the conversation shows, with its place there. It may be an earlier one: a request that returned to
 * the text field can be sent again with additions and the same id.
 */
export function findShown(
  { journal: { sessionId }, rows }: Conversation,
  ticket: SendTicket,
): SendTicket | undefined {
  const isShown = ({ text, after }: SendTicket) =>
    rows.some(
      // Another device may have sent it together with other lines.
      (row) => row.kind === 'user' && (row.seq ?? 0) > after && `\n${row.text}\n`.includes(`\n${text}\n`),
    );
  return (
    versionsOf(ticket)
      // In a conversation that has replaced the one it was sent to, it may be anywhere.
      .map((version) => (version.sessionId === sessionId ? version : { ...version, sessionId, after: 0 }))
      .find(isShown)
  );
}

/** The requests in the log, each with the rows up to the next one. */
function requestsIn(rows: readonly EditRow[]): { request: UserRow; outcome: EditRow[] }[] {
  const requests: ReturnType<typeof requestsIn> = [];
  for (const row of rows) {
    if (row.kind === 'user' && row.seq !== null) requests.push({ request: row, outcome: [] });
    else requests.at(-1)?.outcome.push(row);
  }
  return requests;
}

interface UnfinishedRequest {
  request: UserRow;
  /** Its changes can only be saved in a new conversation. */
  needsNewChat: boolean;
}
/** Returns the requests that need a new conversation, and the last one if it is running or was interrupted. */
export function unfinishedRequests({ journal, rows }: Conversation): UnfinishedRequest[] {
  const requests = requestsIn(rows);
  return requests.flatMap(({ request, outcome }, index) => {
    const needsNewChat = outcome.some((row) => row.kind === 'commit' && row.action === 'new-chat');
    const isLast = index === requests.length - 1;
    const isUnfinished = needsNewChat || (isLast && isRunningOrInterrupted(outcome, journal.running));
    return isUnfinished ? { request, needsNewChat } : [];
  });
}
function isRunningOrInterrupted(outcome: readonly EditRow[], isTurnRunning: boolean): boolean {
  // The turn ends shortly after its changes have been saved.
  if (outcome.some((row) => row.kind === 'commit' && row.status === 'committed')) return false;
  // A complete answer may have followed a failed attempt.
  const end = outcome.findLast(
    (row) => row.kind === 'notice' || (row.kind === 'assistant' && !row.streaming),
  );
  return isTurnRunning || end?.kind === 'notice';
}

/** What has happened to a request that the conversation shows. */
export function progressOf(conversation: Conversation, shown: SendTicket): TicketEvent {
  const unfinished = unfinishedRequests(conversation).find(
    ({ request }) => request.text === shown.text && (request.seq ?? 0) > shown.after,
  );
  if (!unfinished) return 'finish';
  if (unfinished.needsNewChat) return 'needNewChat';
  return conversation.journal.running ? 'run' : 'interrupt';
}
