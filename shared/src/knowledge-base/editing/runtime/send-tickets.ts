import type { KbFailure } from '../../api/result';
import { editErrorText, TURN_FAILED } from '../error-texts';
import { withoutRequest, withRequest } from '../request/draft';
import { isOnItsWay, type SendTicket } from '../request/send-ticket';
import { isLastTurnCut } from '../journal/journal';
import { findShown, nextStateOf } from '../rows/sent-requests';
import { createEndedConversation, type EndedConversation } from './ended-conversation';
import type { RoleStore } from './role-store';
import { readNewestRevision } from './saved-changes';
import { createTicketList } from './ticket-list';

/** Follows sent requests until they are finished or back in the text field. */
export interface SendTickets {
  /** Stores a request that is about to be sent. */
  add(ticket: SendTicket): void;
  /** Stores the conversation to which the request is being sent, and where it can appear there. */
  setPlace(id: string, place: Pick<SendTicket, 'sessionId' | 'after'>): void;
  /**
   * Stores the newest revision of the knowledge base with the requests whose turn has not started. If their conversation ends while
   * the client is closed, later revisions tell whether they were carried out.
   */
  noteRevisionBeforeTurn(): Promise<void>;
  /**
   * Applies the service's answer. After a failure the request returns to the text field.
   * @param mayRun the service may carry it out in spite of the failure
   */
  finishSending(id: string, failure: KbFailure | null, mayRun: boolean): void;
  /** Whether there is a request that the conversation does not show yet. */
  hasAnyOnItsWay(): boolean;
  /** Compares the requests with the conversation, after a change of its log. */
  check(): void;
  /** What becomes of the requests when another conversation replaces theirs. */
  readonly endedConversation: EndedConversation;
}

export function createSendTickets(store: RoleStore): SendTickets {
  const tickets = createTicketList(store, check);
  const endedConversation = createEndedConversation(store, tickets, check);

  function check(): void {
    removeShownFromDraft();
    for (const ticket of tickets.read()) checkTicket(ticket);
    tickets.showPending();
  }

  /** Removes returned requests from the draft if the conversation shows them after all. */
  function removeShownFromDraft(): void {
    const { draft } = store.state;
    const { returned = [] } = draft;
    const [shownVersion] = returned.flatMap((ticket) => findShown(store.state, ticket) ?? []);
    if (!shownVersion) return;
    // The user may have sent the shown request again with an addition. If that one has returned too, only the addition stays in it.
    const others = returned
      .filter(({ id }) => id !== shownVersion.id)
      .map((ticket) => ({ ...ticket, draft: withoutRequest(ticket.draft, shownVersion.draft) }));
    store.saveDraft({ ...withoutRequest(draft, shownVersion.draft), returned: others });
    store.change({ error: '' });
    tickets.add({ ...shownVersion, state: 'started' });
    // The conversation may show others too. Start again, because the draft has changed.
    removeShownFromDraft();
  }

  function checkTicket(ticket: SendTicket): void {
    const shownVersion = findShown(store.state, ticket);
    if (shownVersion) return followShown(ticket, shownVersion);
    // This window is still waiting for the service's answer.
    if (store.state.sending === ticket.id) return;
    // Its conversation was replaced by another one, which does not show it either.
    if (endedConversation.isLeftBehind(ticket)) void endedConversation.settleLeftBehind();
    else checkDeadline(ticket);
  }

  /** Follows a request that the conversation shows, until it is finished. */
  function followShown(ticket: SendTicket, shownVersion: SendTicket): void {
    // The service carries out an earlier version of the request. What the user has added since returns to the text field.
    if (shownVersion.text !== ticket.text) {
      const { text, quotes } = withoutRequest(ticket.draft, shownVersion.draft);
      store.saveDraft(withRequest(store.state.draft, { text, quotes }));
    }
    const state = nextStateOf(store.state, shownVersion, ticket.state);
    if (!state) tickets.remove(ticket.id);
    else if (ticket.state !== state || ticket.sessionId !== shownVersion.sessionId)
      tickets.update(ticket.id, { ...shownVersion, state });
  }

  /** Gives up a request that the conversation has not shown in time. */
  function checkDeadline(ticket: SendTicket): void {
    // It waits for a new conversation. Newer entries have pushed it out of the loaded part of the log.
    if (ticket.state === 'stale') return;
    const { phase, connection, journal } = store.state;
    tickets.deadlines.begin(ticket);
    if (!tickets.deadlines.hasPassed(ticket.id)) return;
    if (ticket.state !== 'started') {
      if (connection === 'ready') returnUnstarted(ticket);
    } else if (phase === 'ready' && !isLastTurnCut(journal)) {
      // It was shown before, but the last turn, which is loaded from its start, does not contain it. So it is finished.
      tickets.remove(ticket.id);
    }
  }

  /** Returns a request to the text field whose turn has not started or was interrupted, unless it gets more time. */
  function returnUnstarted(ticket: SendTicket): void {
    const isServiceAlive = store.lastPingAt >= ticket.time;
    if (isServiceAlive && tickets.deadlines.extend(ticket.id)) return;
    console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', store.role, ticket.after);
    tickets.returnToDraft(ticket);
    store.change({ error: TURN_FAILED });
  }

  return {
    add: tickets.add,
    setPlace: tickets.update,
    async noteRevisionBeforeTurn() {
      const { sessionId } = store.state.journal;
      const waiting = tickets.read().filter((ticket) => isOnItsWay(ticket) && ticket.sessionId === sessionId);
      if (!waiting.length) return;
      const revision = await readNewestRevision();
      for (const { id } of waiting) {
        const ticket = tickets.find(id);
        if (ticket && isOnItsWay(ticket)) tickets.update(id, { revision });
      }
    },
    finishSending(id, failure, mayRun) {
      const ticket = tickets.find(id);
      // Otherwise the conversation has shown it meanwhile, or another window has returned it to its text field.
      if (ticket?.state === 'sending') {
        if (failure) {
          tickets.returnToDraft(ticket, mayRun);
          store.showError(editErrorText(failure));
        } else tickets.update(id, { state: 'accepted', time: Date.now() });
      }
      check();
    },
    hasAnyOnItsWay: () => tickets.read().some(isOnItsWay),
    check,
    endedConversation,
  };
}
