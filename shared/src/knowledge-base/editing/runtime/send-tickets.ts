import { randomUuid } from '@/core/random-id';
import { pause } from '@/platform/pause';
import type { KbFailure } from '../../api/result';
import { editErrorText, TURN_FAILED } from '../error-texts';
import { withoutRequest, withRequest } from '../request/draft';
import { parseEditUserMessage } from '../request/prompt';
import { isOnItsWay, nextState, type SendTicket, type TicketEvent } from '../request/send-ticket';
import { findShown, progressOf, unfinishedRequests } from '../rows/sent-requests';
import { activeSessionOf, readEditSession } from '../service';
import type { RoleStore } from './role-store';
import { isBeforeLog } from './role-stream';
import { carriedOut, readNewestRevision, readPageChanges } from './saved-changes';

/** The turn of a sent request must start within this time. */
const START_MS = 30_000;
/** As long as the service is alive, a request gets this many times as much again. */
const MAX_EXTENSIONS = 3;
/** It usually starts within this time. */
const USUAL_START_MS = 1000;

/**
 * Follows the sent requests of a role until they are finished or back in the text field. `request/send-ticket.ts` defines their states;
 * this file finds out what has happened to them.
 */
export function createSendTickets(store: RoleStore) {
  const { role, storage } = store;
  /** The time limits of requests that the conversation does not show. */
  const waits = new Map<
    string,
    { timer: ReturnType<typeof setTimeout>; extensions: number; isOver: boolean }
  >();
  let isSettling = false;

  const read = (): readonly SendTicket[] => storage.readTickets(role);
  const find = (id: string) => read().find((ticket) => ticket.id === id);
  const without = (id: string) => read().filter((ticket) => ticket.id !== id);
  function write(tickets: readonly SendTicket[]): void {
    storage.writeTickets(role, tickets);
    showPending();
  }
  /** Shows the last request that the conversation does not contain yet, also one of another window. */
  function showPending(): void {
    const pendingRequest = read().findLast(isOnItsWay) ?? null;
    if (pendingRequest || store.state.pendingRequest) store.change({ pendingRequest });
  }
  /** Stores a request as the last one. */
  const add = (ticket: SendTicket): void => write([...without(ticket.id), ticket]);
  /** Changes a request, unless another window has removed it. */
  const update = (id: string, part: Partial<SendTicket>): void =>
    write(read().map((ticket) => (ticket.id === id ? { ...ticket, ...part } : ticket)));
  function remove(id: string): void {
    clearTimeout(waits.get(id)?.timer);
    waits.delete(id);
    write(without(id));
  }
  /**
   * Moves a request back to the text field.
   * @param mayRun the service may still carry it out. The draft lists it in `returned`, so that its text can be removed then.
   */
  function returnToDraft(ticket: SendTicket, mayRun = true): void {
    remove(ticket.id);
    const { draft } = ticket;
    // A request sent again with additions can keep its id. It replaces its earlier version, which stays in `ticket.draft`.
    const others = (draft.returned ?? []).filter(({ id }) => id !== ticket.id);
    const request = mayRun ? { ...draft, returned: [ticket, ...others] } : draft;
    store.saveDraft(withRequest(store.state.draft, request));
  }
  /** Stores the request in the state that follows the event, which it returns. */
  function move(ticket: SendTicket, event: TicketEvent, mayRun?: boolean) {
    const state = nextState(ticket.state, event);
    if (state === 'finished') remove(ticket.id);
    else if (state === 'returned') returnToDraft(ticket, mayRun);
    else update(ticket.id, { ...ticket, state });
    return state;
  }

  function startWait(id: string, ms = START_MS, extensions = 0): void {
    clearTimeout(waits.get(id)?.timer);
    const onTimeout = () => {
      wait.isOver = true;
      check();
    };
    const wait = { timer: setTimeout(onTimeout, ms), extensions, isOver: false };
    waits.set(id, wait);
  }

  /** Compares the requests with the conversation, after a change of its log. */
  function check(): void {
    removeShownFromDraft();
    for (const ticket of read()) checkTicket(ticket);
    showPending();
  }

  /** Removes returned requests from the draft if the conversation shows them after all. */
  function removeShownFromDraft(): void {
    const { draft } = store.state;
    const { returned = [] } = draft;
    const [shown] = returned.flatMap((ticket) => findShown(store.state, ticket) ?? []);
    if (!shown) return;
    // The user may have sent the shown request again with an addition. If that one has returned too, only the addition stays in it.
    const others = returned
      .filter(({ id }) => id !== shown.id)
      .map((ticket) => ({ ...ticket, draft: withoutRequest(ticket.draft, shown.draft) }));
    store.saveDraft({ ...withoutRequest(draft, shown.draft), returned: others });
    store.change({ error: '' });
    add({ ...shown, state: 'started' });
    // The conversation may show others too. Start again, because the draft has changed.
    removeShownFromDraft();
  }

  function checkTicket(ticket: SendTicket): void {
    const shown = findShown(store.state, ticket);
    if (shown) {
      // The service carries out an earlier version of the request. What the user has added since returns to the text field.
      if (shown.text !== ticket.text) {
        const { text, quotes } = withoutRequest(ticket.draft, shown.draft);
        store.saveDraft(withRequest(store.state.draft, { text, quotes }));
      }
      move(shown, progressOf(store.state, shown));
      return;
    }
    // This window is still waiting for the service's answer.
    if (store.state.sending === ticket.id) return;
    if (isLeftBehind(ticket)) void settleLeftBehind();
    else if (isMissing(ticket) && move(ticket, 'miss') === 'returned') {
      console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', role, ticket.after);
      store.change({ error: TURN_FAILED });
    }
  }

  /** Whether the conversation should show the request by now. The first call starts its time limit. */
  function isMissing(ticket: SendTicket): boolean {
    const { id, time } = ticket;
    // The device's clock may have changed since.
    if (!waits.has(id)) startWait(id, Math.min(START_MS, Math.max(0, time + START_MS - Date.now())));
    const wait = waits.get(id);
    const { phase, connection, journal } = store.state;
    // There is no stream then, and another window may still be starting the conversation.
    const hasNoConversation = phase === 'ready' && journal.sessionId === null;
    const isUpToDate = hasNoConversation || connection === 'ready';
    if (!wait?.isOver || !isUpToDate || isBeforeLog(journal, ticket)) return false;
    const isServiceAlive = hasNoConversation || store.lastPingAt >= time;
    if (!isServiceAlive || wait.extensions === MAX_EXTENSIONS) return true;
    startWait(id, START_MS, wait.extensions + 1);
    return false;
  }

  /** Whether the request's conversation was replaced, and the next one does not show it either. */
  function isLeftBehind(ticket: SendTicket): boolean {
    const { phase, journal } = store.state;
    // The state stays "sending" if the window that was sending it has closed, so the time limit decides.
    const mayStillArrive = ticket.state === 'sending' && !waits.get(ticket.id)?.isOver;
    const isReplaced = phase === 'ready' && journal.sessionId !== ticket.sessionId;
    return isReplaced && !mayStillArrive && !findShown(store.state, ticket);
  }

  /** Returns the requests that were left behind to the text field, unless they were carried out. */
  async function settleLeftBehind(): Promise<void> {
    if (isSettling) return;
    isSettling = true;
    // They may have reached the next conversation, which then shows them soon.
    await pause(USUAL_START_MS);
    const session = await readEditSession(role);
    const changes = await readPageChanges(role, store.state.journal);
    isSettling = false;
    // Another window may have returned them meanwhile.
    const leftBehind = read().filter(isLeftBehind);
    // If a request's conversation is the service's current one, it may still run: this window has not loaded that conversation yet.
    const maybeRunning = leftBehind.find(
      ({ sessionId }) => !session.success || sessionId === activeSessionOf(role, session.data),
    );
    if (maybeRunning) {
      // The next check calls this function again, at the latest when the time is over.
      startWait(maybeRunning.id);
      return;
    }
    const finished = carriedOut(leftBehind, changes);
    for (const ticket of leftBehind.toReversed()) move(ticket, finished.includes(ticket) ? 'finish' : 'lose');
    check();
  }

  return {
    check,
    /** Stores a request that is about to be sent. */
    add,
    update,
    /**
     * Stores the newest revision of the knowledge base with the requests whose turn has not started. If their conversation ends while
     * the client is closed, later revisions tell whether they were carried out.
     */
    async noteRevisionBeforeTurn(): Promise<void> {
      const { sessionId } = store.state.journal;
      const waiting = read().filter((ticket) => isOnItsWay(ticket) && ticket.sessionId === sessionId);
      if (!waiting.length) return;
      const revision = await readNewestRevision();
      for (const { id } of waiting) {
        const ticket = find(id);
        if (ticket && isOnItsWay(ticket)) update(id, { revision });
      }
    },
    /**
     * Applies the service's answer. After a failure the request returns to the text field.
     * @param mayRun the service may carry it out in spite of the failure
     */
    finishSending(id: string, failure: KbFailure | null, mayRun: boolean): void {
      const ticket = find(id);
      // Otherwise the conversation has shown it meanwhile, or another window has returned it to its text field.
      if (ticket?.state === 'sending') {
        if (failure) {
          move(ticket, 'refuse', mayRun);
          store.showError(editErrorText(failure));
        } else move({ ...ticket, time: Date.now() }, 'accept');
      }
      check();
    },
    /**
     * Called before the user starts a new conversation. Marks the unfinished requests of the old one, also those of other devices, so
     * that `returnUnfinished` moves their texts to the text field.
     */
    storeUnfinished(): void {
      const { sessionId } = store.state.journal;
      for (const { request, needsNewChat } of unfinishedRequests(store.state)) {
        const { text, seq } = request;
        const ticket = read().findLast((stored) => stored.text === text) ?? {
          id: randomUuid(),
          draft: { text: parseEditUserMessage(text).text, quotes: [] },
          text,
          sessionId,
          after: (seq ?? 0) - 1,
          time: Date.now(),
          state: 'started' as const,
        };
        add(ticket);
        move(ticket, needsNewChat ? 'needNewChat' : 'interrupt');
      }
    },
    /**
     * Returns the requests that are known to be unfinished to the text field. `settleLeftBehind` finds out about the others.
     * @param nextSession the conversation that follows
     */
    returnUnfinished(nextSession: string | null): void {
      const { sessionId } = store.state.journal;
      // Each one is put in front of the text, so the first one comes last.
      for (const ticket of read().toReversed()) {
        // The service keeps a conversation that is empty. So it has lost what it had accepted.
        const isLost = ticket.state === 'accepted' && sessionId === nextSession;
        const state = nextState(ticket.state, isLost ? 'lose' : 'replace');
        // If the next conversation shows the request after all, at any place (`after: 0`), it disappears from the text field.
        if (state === 'returned' && ticket.sessionId === sessionId)
          returnToDraft({ ...ticket, sessionId: nextSession, after: 0 });
      }
    },
    /** Whether there is a request that may still be carried out. */
    hasAnyRunning: (): boolean => read().some((ticket) => isOnItsWay(ticket) || ticket.state === 'started'),
  };
}
export type SendTickets = ReturnType<typeof createSendTickets>;
