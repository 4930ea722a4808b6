import { randomUuid } from '@/core/random-id';
import { pause } from '@/platform/pause';
import type { KbFailure } from '../../api/result';
import { editErrorText, TURN_FAILED } from '../error-texts';
import { withoutRequest, withRequest } from '../request/draft';
import { parseEditUserMessage } from '../request/prompt';
import type { SendTicket } from '../request/send-ticket';
import type { EditRole } from '../roles';
import { activeSessionOf, readEditSession } from '../service';
import { unfinishedRequests } from '../rows/unfinished-requests';
import type { RoleStates } from './role-states';
import { carriedOut, readNewestRevision, readSavedChanges } from './saved-changes';

/** The turn of an accepted request must start within this time. */
const SEND_WATCHDOG_MS = 30_000;
const SEND_WATCHDOG_MAX_REARMS = 3;
/** Usually it starts within this time. */
const MAX_START_MS = 1000;

interface Watchdog {
  timer: ReturnType<typeof setTimeout>;
  /** The number of times that the timeout has been extended. */
  rearms: number;
  isOverdue: boolean;
}

/** The request with the earlier versions of its text that were sent under the same id. Only one of them is carried out. */
const versionsOf = (ticket: SendTicket): SendTicket[] => [
  ticket,
  ...(ticket.draft.returned ?? []).filter(({ id }) => id === ticket.id).flatMap(versionsOf),
];

/** Whether the conversation does not show the request yet. */
const isOnItsWay = ({ state }: SendTicket): boolean => state === 'sending' || state === 'accepted';

/** Follows sent requests until they are finished or back in the text field. */
export interface SendTickets {
  /** Stores a request that is about to be sent. */
  add(role: EditRole, ticket: SendTicket): void;
  /** Stores where the request is being sent to. */
  move(role: EditRole, id: string, target: Pick<SendTicket, 'sessionId' | 'after'>): void;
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
  /** Prepares for the end of the conversation: its unfinished requests are now this window's, whoever has sent them. */
  endUnfinished(role: EditRole): void;
  /**
   * Returns the requests that are known to be unfinished to the text field, before another conversation replaces theirs. `check`
   * then reads what became of the others.
   */
  returnUnfinished(role: EditRole, nextSession: string | null): void;
}

export function createSendTickets(states: RoleStates): SendTickets {
  const { storage } = states;
  /** The ids of requests that this window is sending. */
  const sending = new Set<string>();
  /** The roles for which `settleEnded` is running. */
  const settling = new Set<EditRole>();
  const watchdogs = new Map<string, Watchdog>();

  const find = (role: EditRole, id: string) => storage.readTickets(role).find((ticket) => ticket.id === id);
  function replace(role: EditRole, id: string, next: SendTicket | null): void {
    const tickets = storage.readTickets(role);
    storage.writeTickets(
      role,
      tickets.flatMap((ticket) => (ticket.id === id ? (next ?? []) : ticket)),
    );
  }
  function remove(role: EditRole, id: string): void {
    clearTimeout(watchdogs.get(id)?.timer);
    watchdogs.delete(id);
    replace(role, id, null);
  }

  /** The version of the request that the conversation shows, which may be newer than the one to which it was sent. */
  function findShown(role: EditRole, ticket: SendTicket): SendTicket | undefined {
    const { journal, rows } = states.roleBucket(role);
    const { sessionId } = journal;
    return versionsOf(ticket)
      .map((version) => (version.sessionId === sessionId ? version : { ...version, sessionId, after: 0 }))
      .find(({ text, after }) =>
        // Another device may have sent it with other lines.
        rows.some(
          (row) => row.kind === 'user' && (row.seq ?? 0) > after && `\n${row.text}\n`.includes(`\n${text}\n`),
        ),
      );
  }
  /** The state of a request that the conversation shows; null if it is finished. */
  function stateOf(role: EditRole, { text, after, state }: SendTicket): SendTicket['state'] | null {
    const { journal, rows } = states.roleBucket(role);
    const unfinished = unfinishedRequests(rows, journal.running).find(
      ({ request }) => request.text === text && (request.seq ?? 0) > after,
    );
    if (unfinished?.isStale || state === 'stale') return 'stale';
    if (!unfinished) return null;
    return journal.running && state !== 'interrupted' ? 'started' : 'interrupted';
  }

  function returnToDraft(role: EditRole, ticket: SendTicket, mayAppear = true): void {
    remove(role, ticket.id);
    const { draft } = ticket;
    const request = mayAppear ? { ...draft, returned: [ticket] } : draft;
    states.saveDraft(role, withRequest(states.roleBucket(role).draft, request));
  }

  /** Removes requests from the draft that the conversation shows after all. */
  function checkDraft(role: EditRole): void {
    for (const ticket of states.roleBucket(role).draft.returned ?? []) {
      const shown = findShown(role, ticket);
      if (!shown) continue;
      const { draft } = states.roleBucket(role);
      const returned = (draft.returned ?? []).filter((other) => other !== ticket);
      states.saveDraft(role, { ...withoutRequest(draft, shown.draft), returned });
      states.change(role, { error: '' });
      storage.writeTickets(role, [...storage.readTickets(role), { ...shown, state: 'started' }]);
    }
  }

  function checkTicket(role: EditRole, ticket: SendTicket): void {
    const shown = findShown(role, ticket);
    if (shown) {
      if (shown.text !== ticket.text) {
        const { text, quotes } = withoutRequest(ticket.draft, shown.draft);
        states.saveDraft(role, withRequest(states.roleBucket(role).draft, { text, quotes }));
      }
      const state = stateOf(role, { ...shown, state: ticket.state });
      if (!state) remove(role, ticket.id);
      else if (ticket.state !== state || ticket.sessionId !== shown.sessionId)
        replace(role, ticket.id, { ...shown, id: ticket.id, state });
      return;
    }
    if (sending.has(ticket.id)) return;
    if (hasEnded(role, ticket)) void settleEnded(role);
    else checkTimeout(role, ticket);
  }

  /** Whether the request's conversation was replaced, and the next one does not show it either. */
  function hasEnded(role: EditRole, ticket: SendTicket): boolean {
    const { phase, journal } = states.roleBucket(role);
    // A request that a closed window was sending may still arrive.
    const isFinal = ticket.state !== 'sending' || watchdogs.get(ticket.id)?.isOverdue === true;
    return isFinal && phase === 'ready' && journal.sessionId !== ticket.sessionId && !findShown(role, ticket);
  }
  /** Returns the requests whose conversation has ended to the text field, unless they were carried out. */
  async function settleEnded(role: EditRole): Promise<void> {
    if (settling.has(role)) return;
    settling.add(role);
    // They may have reached the next conversation.
    await pause(MAX_START_MS);
    const session = await readEditSession(role);
    const changes = await readSavedChanges(role, states.roleBucket(role).journal);
    settling.delete(role);
    // Another window may have returned them meanwhile.
    const ended = storage.readTickets(role).filter((ticket) => hasEnded(role, ticket));
    const active = session.success && activeSessionOf(role, session.data);
    // This window may not know yet that another one has started a conversation.
    const unknown = ended.find(({ sessionId }) => active === false || sessionId === active);
    if (unknown) {
      startWatchdog(role, unknown.id);
      return;
    }
    const finished = carriedOut(ended, changes);
    for (const ticket of ended.toReversed())
      if (finished.includes(ticket)) remove(role, ticket.id);
      else returnToDraft(role, ticket);
    check(role);
  }

  function startWatchdog(role: EditRole, id: string, ms = SEND_WATCHDOG_MS, rearms = 0): void {
    const onTimeout = () => {
      watchdog.isOverdue = true;
      check(role);
    };
    clearTimeout(watchdogs.get(id)?.timer);
    const watchdog: Watchdog = { timer: setTimeout(onTimeout, ms), rearms, isOverdue: false };
    watchdogs.set(id, watchdog);
  }
  function checkTimeout(role: EditRole, ticket: SendTicket): void {
    const { id, after, time } = ticket;
    const watchdog = watchdogs.get(id);
    if (!watchdog) {
      startWatchdog(role, id, Math.min(SEND_WATCHDOG_MS, Math.max(0, time + SEND_WATCHDOG_MS - Date.now())));
      return;
    }
    if (watchdog.isOverdue && ticket.state === 'started') {
      // So many others have followed that it is no longer loaded.
      remove(role, id);
      return;
    }
    if (!watchdog.isOverdue || states.roleBucket(role).connection.status !== 'ready') return;
    if ((states.lastPingAt.get(role) ?? 0) >= time && watchdog.rearms < SEND_WATCHDOG_MAX_REARMS) {
      console.warn('[kb-edit] 心跳正常但还没有回合事件，续等', role, after, watchdog.rearms + 1);
      startWatchdog(role, id, SEND_WATCHDOG_MS, watchdog.rearms + 1);
      return;
    }
    console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', role, after);
    returnToDraft(role, ticket);
    states.change(role, { error: TURN_FAILED });
  }

  function check(role: EditRole): void {
    checkDraft(role);
    for (const ticket of storage.readTickets(role)) checkTicket(role, ticket);
    const waiting = storage.readTickets(role).findLast(isOnItsWay) ?? null;
    if (waiting?.text !== states.roleBucket(role).journal.pendingUser?.text)
      states.showPending(role, waiting);
  }

  return {
    add(role, ticket) {
      storage.writeTickets(role, [...storage.readTickets(role), ticket]);
      sending.add(ticket.id);
      states.showPending(role, ticket);
    },
    move(role, id, target) {
      const ticket = find(role, id);
      if (ticket) replace(role, id, { ...ticket, ...target });
    },
    async updateRevisions(role) {
      const { sessionId } = states.roleBucket(role).journal;
      const isNext = (ticket: SendTicket) => isOnItsWay(ticket) && ticket.sessionId === sessionId;
      const ids = storage.readTickets(role).flatMap((ticket) => (isNext(ticket) ? ticket.id : []));
      if (!ids.length) return;
      const revision = await readNewestRevision();
      for (const ticket of storage.readTickets(role))
        if (ids.includes(ticket.id) && isOnItsWay(ticket)) replace(role, ticket.id, { ...ticket, revision });
    },
    settle(role, id, failure, mayAppear) {
      sending.delete(id);
      const ticket = find(role, id);
      // Otherwise the conversation has shown it meanwhile, or another window has returned it to its text field.
      if (ticket?.state === 'sending') {
        if (failure) {
          returnToDraft(role, ticket, mayAppear);
          states.showError(role, editErrorText(failure));
        } else replace(role, id, { ...ticket, state: 'accepted', time: Date.now() });
      }
      check(role);
    },
    isWaiting: (role) => storage.readTickets(role).some(isOnItsWay),
    check,
    endUnfinished(role) {
      const { journal, rows } = states.roleBucket(role);
      for (const { request, isStale } of unfinishedRequests(rows, journal.running)) {
        const { text, seq = 0 } = request;
        const tickets = storage.readTickets(role);
        const own = tickets.findLast((ticket) => ticket.text === text);
        const ticket: SendTicket = {
          id: randomUuid(),
          draft: { text: parseEditUserMessage(text).text, quotes: [] },
          text,
          sessionId: journal.sessionId,
          after: seq - 1,
          time: Date.now(),
          ...own,
          state: isStale ? 'stale' : 'interrupted',
        };
        storage.writeTickets(role, [...tickets.filter((other) => other !== own), ticket]);
      }
    },
    returnUnfinished(role, nextSession) {
      const { sessionId } = states.roleBucket(role).journal;
      for (const ticket of storage.readTickets(role).toReversed()) {
        const isUnfinished =
          ticket.state === 'interrupted' ||
          ticket.state === 'stale' ||
          // An empty conversation continues as the new one.
          (ticket.state === 'accepted' && sessionId === nextSession);
        if (isUnfinished && ticket.sessionId === sessionId)
          returnToDraft(role, { ...ticket, state: 'accepted', sessionId: nextSession, after: 0 });
      }
    },
  };
}
