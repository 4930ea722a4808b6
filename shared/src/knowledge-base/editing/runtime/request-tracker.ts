import type { EditJournal, PendingMessage } from '../journal/journal';
import type { EditRole } from '../roles';
import { TURN_FAILED } from '../rows/notices';
import type { EditConnection } from './connection';
import { SEND_AS_NEW, type AcceptedRequest, type EditRuntimeOptions } from './contract';
import { withoutSent, withRequest } from './drafts';
import type { RoleStates } from './role-states';

/** An accepted request must show up in the conversation within this time. */
const SEND_WATCHDOG_MS = 30_000;
const SEND_WATCHDOG_MAX_REARMS = 3;

interface TrackedRequest extends AcceptedRequest {
  /** The number of times that the timeout has been extended. */
  rearms: number;
  timer: ReturnType<typeof setTimeout>;
  /** The timeout has expired while the role was not connected. */
  isOverdue: boolean;
}

/** Whether the request has appeared in its conversation, or the conversation has ended. */
export const isSettled = (journal: EditJournal, { sessionId, message }: AcceptedRequest): boolean =>
  journal.sessionId !== sessionId || journal.running || journal.lastSeq > message.after;

/**
 * Tracks accepted requests until they appear in the conversation. One that does not appear is restored at the start of
 * the draft.
 */
interface RequestTracker {
  /** Shows the message below the conversation until it appears in it. */
  showPending(role: EditRole, message: PendingMessage | null): void;
  /** Starts to track an accepted request. */
  track(role: EditRole, request: AcceptedRequest): void;
  /** Checks the role's request after a snapshot or a new message. */
  check(role: EditRole): void;
  /** Removes a request from the draft if it has arrived although its response was lost. */
  removeConfirmed(role: EditRole): void;
  /** Stops tracking after the conversation has ended. */
  forget(role: EditRole): void;
  dispose(): void;
}

export function createRequestTracker(
  states: RoleStates,
  getConnection: () => EditConnection,
  storage: EditRuntimeOptions['storage'],
  onFailed: (role: EditRole) => void,
): RequestTracker {
  const tracked = new Map<EditRole, TrackedRequest>();

  function forget(role: EditRole): void {
    clearTimeout(tracked.get(role)?.timer);
    tracked.delete(role);
    storage.writeAccepted(role, null);
  }

  function showPending(role: EditRole, pendingUser: PendingMessage | null): void {
    states.changeJournal(role, { ...states.roleBucket(role).journal, pendingUser });
  }

  function track(role: EditRole, request: AcceptedRequest, time = SEND_WATCHDOG_MS, rearms = 0) {
    clearTimeout(tracked.get(role)?.timer);
    const { sent, sessionId, message } = request;
    const accepted = { sent, sessionId, message };
    storage.writeAccepted(role, accepted);
    const timer = setTimeout(() => checkTimeout(role, trackedRequest), time);
    const trackedRequest: TrackedRequest = { ...accepted, rearms, timer, isOverdue: false };
    tracked.set(role, trackedRequest);
  }
  /** Resumes tracking after a reload or a change of the page. */
  function resume(role: EditRole): void {
    removeConfirmed(role);
    const accepted = storage.readAccepted(role);
    if (!accepted) return;
    if (isSettled(states.roleBucket(role).journal, accepted)) return forget(role);
    const { message } = accepted;
    showPending(role, message);
    const remaining = message.time + SEND_WATCHDOG_MS - Date.now();
    track(role, accepted, Math.max(0, remaining));
  }

  /**
   * The response was lost with the connection or when the client was closed, but the request has arrived and must not
   * be sent again.
   */
  function removeConfirmed(role: EditRole): void {
    const unconfirmed = storage.readUnconfirmed(role);
    const { draft, journal, rows, sending } = states.roleBucket(role);
    if (!unconfirmed || sending || journal.sessionId !== unconfirmed.sessionId) return;
    const hasArrived = rows.some(
      (row) => row.kind === 'user' && (row.seq ?? 0) > unconfirmed.after && row.text === unconfirmed.text,
    );
    if (!hasArrived) return;
    storage.writeUnconfirmed(role, null);
    states.saveDraft(role, withoutSent(draft, unconfirmed.sent));
    states.change(role, { error: '' });
  }

  function checkTimeout(role: EditRole, request: TrackedRequest): void {
    const { journal, connection } = states.roleBucket(role);
    if (isSettled(journal, request)) return forget(role);
    if (getConnection().connectedRole() !== role || connection.status !== 'ready') {
      request.isOverdue = true;
      return;
    }
    if (
      getConnection().lastPingAt(role) >= request.message.time &&
      request.rearms < SEND_WATCHDOG_MAX_REARMS
    ) {
      console.warn(
        '[kb-edit] 心跳正常但还没有回合事件，续等',
        role,
        request.message.after,
        request.rearms + 1,
      );
      track(role, request, SEND_WATCHDOG_MS, request.rearms + 1);
      return;
    }
    console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', role, request.message.after);
    fail(role, request);
  }

  function fail(role: EditRole, { sent, sessionId, message: { text, after } }: TrackedRequest): void {
    forget(role);
    onFailed(role);
    showPending(role, null);
    states.saveDraft(role, withRequest(states.roleBucket(role).draft, sent));
    // The request may still start, or may have started while the client was disconnected.
    storage.writeUnconfirmed(role, { requestId: SEND_AS_NEW, sent, text, sessionId, after });
    states.change(role, { error: TURN_FAILED });
  }

  return {
    showPending,
    track,
    check(role) {
      const request = tracked.get(role);
      if (!request) return resume(role);
      removeConfirmed(role);
      if (!request.isOverdue) return;
      if (isSettled(states.roleBucket(role).journal, request)) forget(role);
      else fail(role, request);
    },
    removeConfirmed,
    forget,
    dispose: () => tracked.forEach(({ timer }) => clearTimeout(timer)),
  };
}
