import { randomUuid } from '@/core/random-id';
import { pause } from '@/platform/pause';
import { parseEditUserMessage } from '../request/prompt';
import type { SendTicket } from '../request/send-ticket';
import type { EditRole } from '../roles';
import { unfinishedRequests } from '../rows/unfinished-requests';
import { activeSessionOf, readEditSession } from '../service';
import type { RoleStates } from './role-states';
import { carriedOut, readPageChanges } from './saved-changes';
import { findShown } from './shown-request';
import type { TicketList } from './ticket-list';

/** The turn of a request usually starts within this time. */
const USUAL_START_MS = 1000;

/**
 * Decides what becomes of unfinished requests when another conversation replaces theirs, which the service does not keep.
 * @param onSettled called after `settle` has returned or removed requests
 */
export function createEndedConversation(
  states: RoleStates,
  tickets: TicketList,
  onSettled: (role: EditRole) => void,
) {
  const { stateOf } = states;
  /** The roles for which `settle` is running. */
  const settling = new Set<EditRole>();

  /** Whether the request's conversation was replaced, and the next one does not show it either. */
  function includes(role: EditRole, ticket: SendTicket): boolean {
    const { phase, journal } = stateOf(role);
    // A request that a closed window was sending may still arrive.
    const isFinal = ticket.state !== 'sending' || tickets.deadlines.hasPassed(ticket.id);
    const isReplaced = phase === 'ready' && journal.sessionId !== ticket.sessionId;
    return isFinal && isReplaced && !findShown(stateOf(role), ticket);
  }

  return {
    /** Stores all unfinished requests of a conversation that the user is about to end, also those sent by other devices. */
    adoptUnfinished(role: EditRole): void {
      const { journal, rows } = stateOf(role);
      for (const { request, needsNewChat } of unfinishedRequests(rows, journal.running)) {
        const { text, seq = 0 } = request;
        const ticket = tickets.read(role).findLast((stored) => stored.text === text) ?? {
          id: randomUuid(),
          draft: { text: parseEditUserMessage(text).text, quotes: [] },
          text,
          sessionId: journal.sessionId,
          after: seq - 1,
          time: Date.now(),
        };
        tickets.add(role, { ...ticket, state: needsNewChat ? 'stale' : 'interrupted' });
      }
    },
    /** Returns the requests that are known to be unfinished to the text field. `settle` finds out about the others. */
    returnUnfinished(role: EditRole, nextSession: string | null): void {
      const { sessionId } = stateOf(role).journal;
      for (const ticket of tickets.read(role).toReversed()) {
        const isUnfinished =
          ticket.state === 'interrupted' ||
          ticket.state === 'stale' ||
          // An empty conversation continues as the new one, so an accepted request missing there was lost.
          (ticket.state === 'accepted' && sessionId === nextSession);
        // It leaves the text field again if the next conversation shows it.
        if (isUnfinished && ticket.sessionId === sessionId)
          tickets.returnToDraft(role, { ...ticket, state: 'accepted', sessionId: nextSession, after: 0 });
      }
    },
    includes,
    /** Returns the requests whose conversation has ended to the text field, unless they were carried out. */
    async settle(role: EditRole): Promise<void> {
      if (settling.has(role)) return;
      settling.add(role);
      // They may have reached the next conversation.
      await pause(USUAL_START_MS);
      const session = await readEditSession(role);
      const changes = await readPageChanges(role, stateOf(role).journal);
      settling.delete(role);
      // Another window may have returned them meanwhile.
      const ended = tickets.read(role).filter((ticket) => includes(role, ticket));
      // The request may be in a new conversation of another window, which this window does not know yet.
      const undecided = ended.find(
        ({ sessionId }) => !session.success || sessionId === activeSessionOf(role, session.data),
      );
      if (undecided) {
        tickets.deadlines.restart(role, undecided);
        return;
      }
      const finished = carriedOut(ended, changes);
      for (const ticket of ended.toReversed())
        if (finished.includes(ticket)) tickets.remove(role, ticket.id);
        else tickets.returnToDraft(role, ticket);
      onSettled(role);
    },
  };
}
export type EndedConversation = ReturnType<typeof createEndedConversation>;
