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
 * Rescues the requests of a conversation that ends, since the service deletes it. Requests that are known to be unfinished return to
 * the text field at once (`returnUnfinishedToDraft`). For the others, `settleLeftBehind` first finds out whether they were carried out.
 * @param onSettled called after `settleLeftBehind` has returned or removed requests
 */
export function createEndedConversation(store: RoleStore, tickets: TicketList, onSettled: () => void) {
  const { role } = store;
  let isSettling = false;

  /** Whether the request's conversation was replaced, and the next one does not show it either. */
  function isLeftBehind(ticket: SendTicket): boolean {
    const { phase, journal } = store.state;
    // The state stays "sending" if the window that was sending it has closed, so the deadline decides.
    const mayStillArrive = ticket.state === 'sending' && !tickets.deadlines.hasPassed(ticket.id);
    const isReplaced = phase === 'ready' && journal.sessionId !== ticket.sessionId;
    return isReplaced && !mayStillArrive && !findShown(store.state, ticket);
  }

  return {
    /**
     * Called before the user starts a new conversation. Marks the unfinished requests of the old one, also those of other
     * devices, so that `returnUnfinishedToDraft` moves their texts to the text field.
     */
    storeUnfinishedRequests(): void {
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
        // Where nothing else has interrupted the request, the end of its conversation does.
        tickets.add({ ...ticket, state: needsNewChat ? 'stale' : 'interrupted' });
      }
    },
    /**
     * Returns the requests that are known to be unfinished to the text field.
     * @param nextSession the conversation that follows
     */
    returnUnfinishedToDraft(nextSession: string | null): void {
      const { sessionId } = store.state.journal;
      // The service replaces a conversation unless it is empty.
      const isEmpty = sessionId === nextSession;
      // Each one is put in front of the text, so the first one comes last.
      for (const ticket of tickets.read().toReversed()) {
        const isUnfinished =
          ticket.state === 'interrupted' ||
          ticket.state === 'stale' ||
          // The service had accepted it but has lost it, since the conversation is empty.
          (ticket.state === 'accepted' && isEmpty);
        // If the next conversation shows the request after all, at any place (`after: 0`), it disappears from the text field. If the
        // user sends it again, "accepted" gives it a new id: the service would ignore the old one.
        if (isUnfinished && ticket.sessionId === sessionId)
          tickets.returnToDraft({ ...ticket, state: 'accepted', sessionId: nextSession, after: 0 });
      }
    },
    isLeftBehind,
    /** Returns the requests that were left behind to the text field, unless they were carried out. */
    async settleLeftBehind(): Promise<void> {
      if (isSettling) return;
      isSettling = true;
      // They may have reached the next conversation, which then shows them soon.
      await pause(USUAL_START_MS);
      const session = await readEditSession(role);
      const changes = await readPageChanges(role, store.state.journal);
      isSettling = false;
      // Another window may have returned them meanwhile.
      const leftBehind = tickets.read().filter(isLeftBehind);
      // If a request's conversation is the service's current one, it may still run: this window has not loaded that conversation yet.
      const maybeRunning = leftBehind.find(
        ({ sessionId }) => !session.success || sessionId === activeSessionOf(role, session.data),
      );
      if (maybeRunning) {
        // The next check calls this function again, at the latest after the deadline.
        tickets.deadlines.restart(maybeRunning.id);
        return;
      }
      const finished = carriedOut(leftBehind, changes);
      for (const ticket of leftBehind.toReversed())
        if (finished.includes(ticket)) tickets.remove(ticket.id);
        else tickets.returnToDraft(ticket);
      onSettled();
    },
  };
}
export type EndedConversation = ReturnType<typeof createEndedConversation>;
