import type { SendTicket } from '../request/send-ticket';
import { unfinishedRequests } from '../rows/unfinished-requests';
import type { EditRoleState } from './role-states';

/** What the conversation shows of a sent request. */

type Conversation = Pick<EditRoleState, 'journal' | 'rows'>;

/**
 * The request, and what was sent under its id before the user added to the text. The service carries out only one of them.
 */
const versionsOf = (ticket: SendTicket): SendTicket[] => [
  ticket,
  ...(ticket.draft.returned ?? []).filter(({ id }) => id === ticket.id).flatMap(versionsOf),
];

/** The version of the request that the conversation shows, with the conversation that it has reached. */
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

/** The next state of a request that the conversation shows; null if it is finished. */
export function nextStateOf(
  { journal: { running }, rows }: Conversation,
  shown: SendTicket,
  state: SendTicket['state'],
): SendTicket['state'] | null {
  const unfinished = unfinishedRequests(rows, running).find(
    ({ request }) => request.text === shown.text && (request.seq ?? 0) > shown.after,
  );
  if (unfinished?.needsNewChat || state === 'stale') return 'stale';
  if (!unfinished) return null;
  return running && state !== 'interrupted' ? 'started' : 'interrupted';
}
