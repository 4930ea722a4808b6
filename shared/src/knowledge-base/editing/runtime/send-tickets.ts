import type { KbFailure } from '../../api/result';
import { editErrorText, TURN_FAILED } from '../error-texts';
import { withoutRequest, withRequest } from '../request/draft';
import { isOnItsWay, type SendTicket } from '../request/send-ticket';
import type { EditRole } from '../roles';
import { createEndedConversation, type EndedConversation } from './ended-conversation';
import type { RoleStates } from './role-states';
import { readNewestRevision } from './saved-changes';
import { findShown, nextStateOf } from './shown-request';
import { createTicketList } from './ticket-list';

/** Follows sent requests until they are finished or back in the text field. */
export interface SendTickets {
  /** Stores a request that is about to be sent. */
  add(role: EditRole, ticket: SendTicket): void;
  /** Stores the conversation to which the request is being sent, and its position there. */
  setTarget(role: EditRole, id: string, target: Pick<SendTicket, 'sessionId' | 'after'>): void;
  /** Stores the newest revision for the requests whose turn has not started: only later changes can be theirs. */
  updateRevisions(role: EditRole): Promise<void>;
  /**
   * Applies the service's answer. A refused request returns to the text field.
   * @param mayAppear the service may carry it out although it has refused it
   */
  settle(role: EditRole, id: string, failure: KbFailure | null, mayAppear: boolean): void;
  /** Whether a request of the role has not appeared in the conversation yet. */
  isWaiting(role: EditRole): boolean;
  /** Compares the requests with the conversation, after a change of its log. */
  check(role: EditRole): void;
  /** What becomes of the requests when another conversation replaces theirs. */
  readonly endedConversation: EndedConversation;
}

export function createSendTickets(states: RoleStates): SendTickets {
  const { stateOf } = states;
  const tickets = createTicketList(states, check);
  const endedConversation = createEndedConversation(states, tickets, check);
  /** The ids of requests that this window is sending. */
  const sending = new Set<string>();

  function check(role: EditRole): void {
    checkDraft(role);
    for (const ticket of tickets.read(role)) checkTicket(role, ticket);
    const waiting = tickets.read(role).findLast(isOnItsWay) ?? null;
    if (waiting?.text !== stateOf(role).journal.pendingUser?.text) states.showPending(role, waiting);
  }

  /** Removes a returned request from the draft if the conversation shows it after all. */
  function checkDraft(role: EditRole): void {
    for (const ticket of stateOf(role).draft.returned ?? []) {
      const shown = findShown(stateOf(role), ticket);
      if (!shown) continue;
      const { draft } = stateOf(role);
      // Others may be this request with an addition: only the addition is left of them.
      const returned = (draft.returned ?? [])
        .filter((other) => other !== ticket)
        .map((other) => ({ ...other, draft: withoutRequest(other.draft, shown.draft) }));
      states.saveDraft(role, { ...withoutRequest(draft, shown.draft), returned });
      states.change(role, { error: '' });
      tickets.add(role, { ...shown, state: 'started' });
    }
  }

  function checkTicket(role: EditRole, ticket: SendTicket): void {
    const shown = findShown(stateOf(role), ticket);
    if (shown) followShown(role, ticket, shown);
    else if (sending.has(ticket.id)) return;
    else if (endedConversation.includes(role, ticket)) void endedConversation.settle(role);
    else checkDeadline(role, ticket);
  }

  function followShown(role: EditRole, ticket: SendTicket, shown: SendTicket): void {
    // The service has an earlier version. What the user has added since returns to the text field.
    if (shown.text !== ticket.text) {
      const { text, quotes } = withoutRequest(ticket.draft, shown.draft);
      states.saveDraft(role, withRequest(stateOf(role).draft, { text, quotes }));
    }
    const state = nextStateOf(stateOf(role), shown, ticket.state);
    if (!state) tickets.remove(role, ticket.id);
    else if (ticket.state !== state || ticket.sessionId !== shown.sessionId)
      tickets.update(role, { ...shown, state });
  }

  function checkDeadline(role: EditRole, ticket: SendTicket): void {
    const { id, after, time, state } = ticket;
    const { deadlines } = tickets;
    deadlines.begin(role, ticket);
    if (!deadlines.hasPassed(id)) return;
    if (state === 'started') {
      // A journal that has loaded without it contains only later entries.
      if (stateOf(role).phase === 'ready') tickets.remove(role, id);
      return;
    }
    if (stateOf(role).connection.status !== 'ready') return;
    const isServiceAlive = (states.lastPingAt.get(role) ?? 0) >= time;
    if (isServiceAlive && deadlines.extend(role, ticket)) return;
    console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', role, after);
    tickets.returnToDraft(role, ticket);
    states.change(role, { error: TURN_FAILED });
  }

  return {
    add(role, ticket) {
      tickets.add(role, ticket);
      sending.add(ticket.id);
      states.showPending(role, ticket);
    },
    setTarget(role, id, target) {
      const ticket = tickets.find(role, id);
      if (ticket) tickets.update(role, { ...ticket, ...target });
    },
    async updateRevisions(role) {
      const { sessionId } = stateOf(role).journal;
      const waiting = tickets
        .read(role)
        .filter((ticket) => isOnItsWay(ticket) && ticket.sessionId === sessionId);
      if (!waiting.length) return;
      const revision = await readNewestRevision();
      for (const { id } of waiting) {
        const ticket = tickets.find(role, id);
        if (ticket && isOnItsWay(ticket)) tickets.update(role, { ...ticket, revision });
      }
    },
    settle(role, id, failure, mayAppear) {
      sending.delete(id);
      const ticket = tickets.find(role, id);
      // Otherwise the conversation has shown it meanwhile, or another window has returned it to its text field.
      if (ticket?.state === 'sending') {
        if (failure) {
          tickets.returnToDraft(role, ticket, mayAppear);
          states.showError(role, editErrorText(failure));
        } else tickets.update(role, { ...ticket, state: 'accepted', time: Date.now() });
      }
      check(role);
    },
    isWaiting: (role) => tickets.read(role).some(isOnItsWay),
    check,
    endedConversation,
  };
}
