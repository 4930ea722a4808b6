import { randomUuid } from '@/core/random-id';
import { pause } from '@/platform/pause';
import { parseEditUserMessage } from '../request/prompt';
import type { SendTicket } from '../request/send-ticket';
import { findShown, unfinishedRequests } from '../rows/sent-requests';
import { activeSessionOf, readEditSession } from '../service';
import type { RoleStore } from './role-store';
import { carriedOut, readPageChanges } from './saved-changes';
import type { TicketList } from './ticket-list';

/** The turn of a request usually starts within this time. */
const USUAL_START_MS = 1000;

/**
 * What becomes of unfinished requests when another conversation replaces theirs, which the service does not keep. Those that are known
 * to be unfinished return to the text field at once (`returnUnfinishedToDraft`). About the others `decide` finds out.
 * @param onDecided called after `decide` has returned or removed requests
 */
export function createEndedConversation(store: RoleStore, tickets: TicketList, onDecided: () => void) {
  const { role } = store;
  let isDeciding = false;

  /** Whether the request's conversation was replaced, and the next one does not show it either. */
  function includes(ticket: SendTicket): boolean {
    const { phase, journal } = store.state;
    // If the window that was sending it has closed, it stays "sending": only the deadline tells.
    const mayStillArrive = ticket.state === 'sending' && !tickets.deadlines.hasPassed(ticket.id);
    const isReplaced = phase === 'ready' && journal.sessionId !== ticket.sessionId;
    return isReplaced && !mayStillArrive && !findShown(store.state, ticket);
  }

  return {
    /** Stores all unfinished requests of a conversation that the user is about to end, also those sent by other devices. */
    storeUnfinished(): void {
      const { sessionId } = store.state.journal;
      for (const { request, needsNewChat } of unfinishedRequests(store.state)) {
        const { text, seq } = request;
        const ticket = tickets.read().findLast((stored) => stored.text === text) ?? {
          id: randomUuid(),
          draft: { text: parseEditUserMessage(text).text, quotes: [] },
          text,
          sessionId,
          after: (seq ?? 0) - 1,
          time: Date.now(),
        };
        tickets.add({ ...ticket, state: needsNewChat ? 'stale' : 'interrupted' });
      }
    },
    /** Returns the requests that are known to be unfinished to the text field. */
    returnUnfinishedToDraft(nextSession: string | null): void {
      const { sessionId } = store.state.journal;
      for (const ticket of tickets.read().toReversed()) {
        const isUnfinished =
          ticket.state === 'interrupted' ||
          ticket.state === 'stale' ||
          // An empty conversation continues as the new one, so an accepted request missing there was lost.
          (ticket.state === 'accepted' && sessionId === nextSession);
        // It leaves the text field again if the next conversation shows it.
        if (isUnfinished && ticket.sessionId === sessionId)
          tickets.returnToDraft({ ...ticket, state: 'accepted', sessionId: nextSession, after: 0 });
      }
    },
    includes,
    /** Returns the requests whose conversation has ended to the text field, unless they were carried out. */
    async decide(): Promise<void> {
      if (isDeciding) return;
      isDeciding = true;
      // They may have reached the next conversation.
      await pause(USUAL_START_MS);
      const session = await readEditSession(role);
      const changes = await readPageChanges(role, store.state.journal);
      isDeciding = false;
      // Another window may have returned them meanwhile.
      const ended = tickets.read().filter(includes);
      // The request may be in a new conversation of another window, which this window does not know yet.
      const undecided = ended.find(
        ({ sessionId }) => !session.success || sessionId === activeSessionOf(role, session.data),
      );
      if (undecided) {
        tickets.deadlines.restart(undecided.id);
        return;
      }
      const finished = carriedOut(ended, changes);
      for (const ticket of ended.toReversed())
        if (finished.includes(ticket)) tickets.remove(ticket.id);
        else tickets.returnToDraft(ticket);
      onDecided();
    },
  };
}
export type EndedConversation = ReturnType<typeof createEndedConversation>;
