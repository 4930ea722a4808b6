import type { EditJournal, PendingMessage } from '../journal/journal';
import type { EditRole } from '../roles';
import { TURN_FAILED } from '../rows/notices';
import type { Connecting } from './connecting';
import type { AcceptedRequest, EditRuntimeOptions } from './contract';
import { withoutSent, withRequest } from './drafts';
import type { RoleStates } from './role-states';

/** An accepted request must show up in the conversation within this time. */
const SEND_WATCHDOG_MS = 30_000;
const SEND_WATCHDOG_MAX_REARMS = 3;

interface SendTicket extends AcceptedRequest {
  /** How often it has been given more time. */
  rearms: number;
  timer: ReturnType<typeof setTimeout>;
  /** Its time ran out while nobody listened. */
  isOverdue: boolean;
}

/** It has shown up, or its conversation is over. */
export const isSettled = (journal: EditJournal, { sessionId, message }: AcceptedRequest): boolean =>
  journal.sessionId !== sessionId || journal.running || journal.lastSeq > message.after;

/** Whether what was sent has shown up in its conversation. What does not comes back, in front of the draft. */
export interface Arrivals {
  /** Stands below the conversation until it has shown up. */
  showWaiting(role: EditRole, message: PendingMessage | null): void;
  /** The service has taken it. */
  watch(role: EditRole, request: AcceptedRequest): void;
  /** The conversation has been told anew, or goes on. */
  judge(role: EditRole): void;
  /** A request whose answer was lost has arrived: it leaves the draft. */
  dropArrived(role: EditRole): void;
  /** What was sent belongs to a conversation that is over. */
  forget(role: EditRole): void;
  dispose(): void;
}

export function createArrivals(
  states: RoleStates,
  connecting: () => Connecting,
  keep: EditRuntimeOptions['keep'],
  onGivenUp: (role: EditRole) => void,
): Arrivals {
  const tickets = new Map<EditRole, SendTicket>();

  function forget(role: EditRole): void {
    clearTimeout(tickets.get(role)?.timer);
    tickets.delete(role);
    keep.writeAccepted(role, null);
  }

  function showWaiting(role: EditRole, pendingUser: PendingMessage | null): void {
    states.changeJournal(role, { ...states.roleBucket(role).journal, pendingUser });
  }

  function watch(role: EditRole, request: AcceptedRequest, time = SEND_WATCHDOG_MS, rearms = 0) {
    clearTimeout(tickets.get(role)?.timer);
    const { sent, sessionId, message } = request;
    const accepted = { sent, sessionId, message };
    keep.writeAccepted(role, accepted);
    const timer = setTimeout(() => look(role, ticket), time);
    const ticket: SendTicket = { ...accepted, rearms, timer, isOverdue: false };
    tickets.set(role, ticket);
  }
  /** What was accepted before the panel was left, or the page loaded anew. */
  function takeUp(role: EditRole): void {
    dropArrived(role);
    const accepted = keep.readAccepted(role);
    if (!accepted) return;
    if (isSettled(states.roleBucket(role).journal, accepted)) return forget(role);
    const { message } = accepted;
    showWaiting(role, message);
    const left = message.time + SEND_WATCHDOG_MS - Date.now();
    watch(role, accepted, Math.max(0, left));
  }

  /** Its answer was lost, with the line or as the client was closed, and it has arrived: it is not to be sent once more. */
  function dropArrived(role: EditRole): void {
    const last = keep.readUnheard(role);
    const { draft, journal, rows, sending } = states.roleBucket(role);
    if (!last || sending || journal.sessionId !== last.sessionId) return;
    const isThere = rows.some(
      (row) => row.kind === 'user' && (row.seq ?? 0) > last.after && row.text === last.text,
    );
    if (!isThere) return;
    keep.writeUnheard(role, null);
    states.saveDraft(role, withoutSent(draft, last.sent));
    states.change(role, { error: '' });
  }

  function look(role: EditRole, ticket: SendTicket): void {
    const { journal, connection } = states.roleBucket(role);
    if (isSettled(journal, ticket)) return forget(role);
    if (connecting().connectedRole() !== role || connection.status !== 'ready') {
      ticket.isOverdue = true;
      return;
    }
    if (connecting().lastPingAt(role) >= ticket.message.time && ticket.rearms < SEND_WATCHDOG_MAX_REARMS) {
      console.warn('[kb-edit] 心跳正常但还没有回合事件，续等', role, ticket.message.after, ticket.rearms + 1);
      watch(role, ticket, SEND_WATCHDOG_MS, ticket.rearms + 1);
      return;
    }
    console.warn('[kb-edit] 发送后没有任何回合事件，按失败提示', role, ticket.message.after);
    fail(role, ticket);
  }

  function fail(role: EditRole, { sent, sessionId, message: { text, after } }: SendTicket): void {
    forget(role);
    onGivenUp(role);
    showWaiting(role, null);
    states.saveDraft(role, withRequest(states.roleBucket(role).draft, sent));
    // It may still begin, or have begun where nobody could see it.
    keep.writeUnheard(role, { requestId: '', sent, text, sessionId, after });
    states.change(role, { error: TURN_FAILED });
  }

  return {
    showWaiting,
    watch,
    judge(role) {
      const ticket = tickets.get(role);
      if (!ticket) return takeUp(role);
      dropArrived(role);
      if (!ticket.isOverdue) return;
      if (isSettled(states.roleBucket(role).journal, ticket)) forget(role);
      else fail(role, ticket);
    },
    dropArrived,
    forget,
    dispose: () => tickets.forEach(({ timer }) => clearTimeout(timer)),
  };
}
