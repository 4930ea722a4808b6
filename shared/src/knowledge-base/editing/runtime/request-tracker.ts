import { TURN_FAILED } from '../error-texts';
import type { EditJournal } from '../journal/journal';
import { withoutRequest, withRequest } from '../request/draft';
import type { AcceptedRequest } from '../request/sent-request';
import type { EditRole } from '../roles';
import type { EditConnection } from './connection';
import type { RoleStates } from './role-states';
import type { TurnStopper } from './turn-stopper';

/** The turn of an accepted request must start within this time. */
const SEND_WATCHDOG_MS = 30_000;
const SEND_WATCHDOG_MAX_REARMS = 3;

interface TrackedRequest extends AcceptedRequest {
  /** The number of times that the timeout has been extended. */
  rearms: number;
  timer: ReturnType<typeof setTimeout>;
  /** The timeout has expired while the role was not connected. */
  isOverdue: boolean;
}

/** Whether a turn has started since the request, or its conversation has ended. */
export const isSettled = (
  journal: EditJournal,
  { sessionId, after }: Pick<AcceptedRequest, 'sessionId' | 'after'>,
): boolean => journal.sessionId !== sessionId || journal.running || journal.lastSeq > after;

/** Tracks sent requests until they appear in the conversation, also after the page was left or the client was closed. */
export interface RequestTracker {
  /** Waits until the turn of an accepted request starts. If it does not, the request returns to the draft. */
  track(role: EditRole, request: AcceptedRequest): void;
  /** Checks the role's requests after a snapshot or a new message. */
  check(role: EditRole): void;
  /** Removes an unconfirmed request from the draft if it has appeared in the conversation. */
  removeArrived(role: EditRole): void;
  /** Stops tracking the accepted request. */
  forget(role: EditRole): void;
  dispose(): void;
}

export function createRequestTracker(
  states: RoleStates,
  connection: EditConnection,
  stopper: TurnStopper,
): RequestTracker {
  const { storage } = states;
  const tracked = new Map<EditRole, TrackedRequest>();

  function forget(role: EditRole): void {
    clearTimeout(tracked.get(role)?.timer);
    tracked.delete(role);
    storage.writeAccepted(role, null);
  }

  function track(role: EditRole, request: AcceptedRequest, time = SEND_WATCHDOG_MS, rearms = 0): void {
    clearTimeout(tracked.get(role)?.timer);
    storage.writeAccepted(role, request);
    const timer = setTimeout(() => checkTimeout(role, trackedRequest), time);
    const trackedRequest: TrackedRequest = { ...request, rearms, timer, isOverdue: false };
    tracked.set(role, trackedRequest);
  }

  /** Continues to track an accepted request after the page was left or reloaded. */
  function resume(role: EditRole): void {
    const request = storage.readAccepted(role);
    if (!request) return;
    if (isSettled(states.roleBucket(role).journal, request)) return forget(role);
    states.showPending(role, request);
    track(role, request, Math.max(0, request.time + SEND_WATCHDOG_MS - Date.now()));
  }

  function checkTimeout(role: EditRole, request: TrackedRequest): void {
    const { after, rearms, time } = request;
    const { journal, connection: state } = states.roleBucket(role);
    if (isSettled(journal, request)) return forget(role);
    if (connection.connectedRole() !== role || state.status !== 'ready') {
      request.isOverdue = true;
      return;
    }
    if ((states.lastPingAt.get(role) ?? 0) >= time && rearms < SEND_WATCHDOG_MAX_REARMS) {
      console.warn('[kb-edit] 心跳正常但还没有回合事件，续等', role, after, rearms + 1);
      track(role, request, SEND_WATCHDOG_MS, rearms + 1);
      return;
    }
    console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', role, after);
    returnToDraft(role, request);
  }

  function returnToDraft(role: EditRole, { sent, sessionId, text, after }: AcceptedRequest): void {
    forget(role);
    stopper.forget(role);
    states.showPending(role, null);
    states.saveDraft(role, withRequest(states.roleBucket(role).draft, sent));
    // The request may still start, or may have started while the client was disconnected.
    storage.writeUnconfirmed(role, { sent, text, sessionId, after });
    states.change(role, { error: TURN_FAILED });
  }

  function removeArrived(role: EditRole): void {
    const unconfirmed = storage.readUnconfirmed(role);
    const { draft, journal, rows, sending } = states.roleBucket(role);
    if (!unconfirmed || sending || journal.sessionId !== unconfirmed.sessionId) return;
    const hasArrived = rows.some(
      (row) => row.kind === 'user' && (row.seq ?? 0) > unconfirmed.after && row.text === unconfirmed.text,
    );
    if (!hasArrived) return;
    storage.writeUnconfirmed(role, null);
    states.saveDraft(role, withoutRequest(draft, unconfirmed.sent));
    states.change(role, { error: '' });
  }

  return {
    track,
    check(role) {
      removeArrived(role);
      const request = tracked.get(role);
      if (!request) resume(role);
      else if (!request.isOverdue) return;
      else if (isSettled(states.roleBucket(role).journal, request)) forget(role);
      else returnToDraft(role, request);
    },
    removeArrived,
    forget,
    dispose: () => tracked.forEach(({ timer }) => clearTimeout(timer)),
  };
}
