import { isServerFailure } from '@/core/http/lost-response';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { pause } from '@/platform/pause';
import { recordOrUndefined, type KbFailure } from '../../api/result';
import { editErrorText, UNAVAILABLE } from '../error-texts';
import type { Fields } from '../journal/frames';
import { createJournal } from '../journal/journal';
import { textIn } from '../journal/read-event';
import type { EditRole } from '../roles';
import { readEditSession, readPresentations, startEditSession } from '../service';
import type { RoleStates } from './role-states';
import { createRoleStream, type RoleStream, type UpdateEvents } from './role-stream';

/** After this many failed attempts, checks whether the service itself is offline. */
const FAILURES_BEFORE_RECHECK = 3;
const RETRY_SESSION_MS = 15_000;
const NO_SNAPSHOT: KbFailure = {
  success: false,
  error: 'no snapshot',
  status: 0,
  conflict: false,
  networkError: true,
};

/** The id of the role's active conversation (session), from the response of `readEditSession`. */
const activeSessionOf = (role: EditRole, { active }: Fields): string | null =>
  textIn(recordOrUndefined(active)?.[role]);

export interface EditConnection {
  /** Connects to the conversation of the visible role, if there is one. */
  connectRole(role: EditRole): Promise<void>;
  /**
   * Makes sure that the role has a conversation to send to, and starts one if necessary. Resolves to a failure or null.
   * Waits for the snapshot of an existing conversation, because older entries would otherwise count as the answer to a
   * new request.
   */
  ensureSession(role: EditRole): Promise<KbFailure | null>;
  /** Starts a new conversation, unless the current one is empty. */
  startRoleSession(role: EditRole): Promise<KbFailure | null>;
  /** The role whose stream is open or being opened. */
  connectedRole(): EditRole | null;
  close(): void;
}

/**
 * Connects to the conversation of the visible role: `loadSession` asks the service which conversation is active,
 * `continueSession` adopts it, and `subscribeRole` opens its stream.
 */
export function createConnection(states: RoleStates, events: UpdateEvents): EditConnection {
  const startSessionRead = latestRun();
  /** Errors shown because a conversation could not be loaded; cleared once it is. */
  const sessionErrors = new Map<EditRole, string>();
  let current: RoleStream | null = null;
  let stopRetrying: (() => void) | undefined;
  let hasPresentations = false;

  /** Replaces the current stream by one that is not open yet. */
  function replaceStream(role: EditRole): RoleStream {
    close();
    current = createRoleStream(states, role, {
      ...events,
      onReopen: () => void followNewSession(role),
      onFailure(failures) {
        if (failures >= FAILURES_BEFORE_RECHECK) void recheckSession(role);
      },
    });
    return current;
  }

  function close(): void {
    // Starts no read: only makes the responses of earlier ones outdated.
    startSessionRead();
    stopRetrying?.();
    current?.close();
    current = null;
  }

  function subscribeRole(role: EditRole): void {
    replaceStream(role).open();
    if (!hasPresentations) void loadPresentations();
  }

  /** Loads the titles of the assistant's steps, once. */
  async function loadPresentations(): Promise<void> {
    hasPresentations = true;
    const response = await readPresentations();
    hasPresentations = response.success;
    if (response.success) states.setPresentations(response.data['presentations']);
  }

  /** Shows whether the service itself is offline. */
  async function recheckSession(role: EditRole): Promise<void> {
    const response = await readEditSession(role);
    if (!response.success && response.reason === 'runtime_offline' && current?.role === role)
      states.setConnectionStatus(role, 'offline');
  }

  /** Starts an empty journal for another session; the titles of the assistant's steps stay. */
  function setSession(role: EditRole, sessionId: string | null): void {
    const { journal } = states.roleBucket(role);
    if (journal.sessionId === sessionId) return;
    const { presentations } = journal;
    states.changeJournal(role, createJournal({ role, sessionId, presentations }));
  }

  function showFailure(role: EditRole, failure: KbFailure): void {
    if (failure.reason === 'edit_unavailable' || failure.reason === 'edit_disabled') {
      states.store.setState({ disabled: true, open: false });
      states.toast(UNAVAILABLE);
    }
    if (failure.reason === 'runtime_offline') states.setConnectionStatus(role, 'offline');
    const error = editErrorText(failure);
    sessionErrors.set(role, error);
    states.change(role, { phase: 'ready', error });
  }

  /** Continues the role's conversation that the service reports as active. */
  function continueSession(role: EditRole, session: Fields): void {
    states.setConnectionStatus(role, 'idle');
    if (states.roleBucket(role).error === sessionErrors.get(role)) states.change(role, { error: '' });
    const sessionId = activeSessionOf(role, session);
    const { desynced } = session;
    if (sessionId && Array.isArray(desynced) && desynced.map(textIn).includes(sessionId)) {
      states.change(role, { phase: 'resync' });
      return;
    }
    setSession(role, sessionId);
    if (!sessionId) states.change(role, { phase: 'ready' });
    else if (states.currentRole() === role) subscribeRole(role);
  }

  /** The stream ends when another window starts a new conversation; continues with that one. */
  async function followNewSession(role: EditRole): Promise<void> {
    const response = await readEditSession(role);
    if (!response.success || current?.role !== role) return;
    const sessionId = activeSessionOf(role, response.data);
    if (sessionId && sessionId !== states.roleBucket(role).journal.sessionId)
      continueSession(role, response.data);
  }

  async function startRoleSession(role: EditRole): Promise<KbFailure | null> {
    const response = await startEditSession(role);
    if (!response.success) return response;
    setSession(role, textIn(response.data['sessionId']));
    // Subscribes only if the role is still visible.
    if (states.currentRole() === role) {
      subscribeRole(role);
      current?.skipSnapshot();
    }
    return null;
  }

  async function loadSession(role: EditRole): Promise<void> {
    const isLatest = startSessionRead();
    const response = await readEditSession(role);
    if (!isLatest()) return;
    if (response.success) {
      continueSession(role, response.data);
      return;
    }
    close();
    showFailure(role, response);
    if (isServerFailure(response)) retryLater(role);
  }

  function retryLater(role: EditRole): void {
    const retry = () => {
      stopRetrying?.();
      void loadSession(role);
    };
    const timer = setTimeout(retry, RETRY_SESSION_MS);
    const stopListening = onReturn(retry);
    stopRetrying = () => {
      clearTimeout(timer);
      stopListening();
    };
  }

  return {
    async connectRole(role) {
      if (states.store.getState().disabled) return;
      replaceStream(role);
      if (!states.roleBucket(role).rows.length) states.change(role, { phase: 'loading' });
      await loadSession(role);
    },
    async ensureSession(role) {
      const hasSession = () => states.roleBucket(role).journal.sessionId !== null;
      const hadSession = hasSession();
      const isVisible = () => states.currentRole() === role;
      if (!hadSession || (isVisible() && current?.role !== role)) {
        // Another window or a closed panel may have started a conversation, which a new one would end.
        const response = await readEditSession(role);
        if (!response.success) return response;
        continueSession(role, response.data);
        if (!hasSession()) return startRoleSession(role);
      }
      // Only the visible role has a stream. A role left by the user keeps the snapshot that it had.
      if (current?.role !== role) return hadSession && !isVisible() ? null : NO_SNAPSHOT;
      const isReceived = await Promise.race([current.snapshot, pause(READ_TIMEOUT_MS)]);
      return isReceived ? null : NO_SNAPSHOT;
    },
    startRoleSession,
    connectedRole: () => current?.role ?? null,
    close,
  };
}
