import { isServerFailure } from '@/core/http/lost-response';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { pause } from '@/platform/pause';
import type { KbFailure } from '../../api/result';
import { editErrorText, UNAVAILABLE } from '../error-texts';
import type { Fields } from '../journal/frames';
import { createJournal } from '../journal/journal';
import { textIn } from '../journal/read-event';
import type { EditRole } from '../roles';
import {
  activeSessionOf,
  isDesynced,
  readEditSession,
  readPresentations,
  startEditSession,
} from '../service';
import type { RoleStates } from './role-states';
import { createRoleStream, type RoleStream, type UpdateEvents } from './role-stream';

/** After this many failed attempts, shows whether the service itself is offline. */
const FAILURES_BEFORE_OFFLINE = 3;
const RETRY_SESSION_MS = 15_000;
const NO_SNAPSHOT: KbFailure = {
  success: false,
  error: 'no snapshot',
  status: 0,
  conflict: false,
  networkError: true,
};
const DESYNCED: KbFailure = { ...NO_SNAPSHOT, error: 'desynced', reason: 'edit_session_desynced' };

interface ConnectionEvents extends UpdateEvents {
  /** Called before another conversation replaces the current one. */
  onReplace(role: EditRole, sessionId: string | null): void;
}

/** Connects a role to its conversation, as long as the user sees it or a request is being carried out. */
export interface EditConnection {
  /** Finds the conversation that the service reports as active, and opens its stream. */
  connect(): Promise<void>;
  /** Resolves once the journal has all entries of the conversation, or cannot have them. */
  catchUp(): Promise<void>;
  /**
   * Makes sure that there is a conversation to send to, and starts one if necessary. Resolves to a failure or null. Waits
   * for the snapshot of an existing conversation, because older entries would otherwise count as the answer to a new request.
   */
  ensureSession(): Promise<KbFailure | null>;
  /** Starts a new conversation; the service keeps the current one if that is empty. */
  startSession(): Promise<KbFailure | null>;
  /** Whether there is a stream, even if it is still being opened. */
  isOpen(): boolean;
  close(): void;
}

export function createConnection(
  states: RoleStates,
  role: EditRole,
  events: ConnectionEvents,
): EditConnection {
  /** Makes earlier reads of the session outdated. */
  const startRead = latestRun();
  let stream: RoleStream | null = null;
  /** The last call of `connect`, until its snapshot has arrived or it has failed. */
  let loading: Promise<unknown> = Promise.resolve();
  let stopRetrying: (() => void) | undefined;
  /** The error shown because the conversation could not be loaded; cleared once it is. */
  let loadError: string | undefined;

  const hasSession = (): boolean => states.stateOf(role).journal.sessionId !== null;
  const isConnected = (): boolean =>
    stream !== null && ['ready', 'connecting'].includes(states.stateOf(role).connection.status);

  async function connect(): Promise<void> {
    if (states.store.getState().disabled) return;
    replaceStream();
    if (!states.stateOf(role).rows.length) states.change(role, { phase: 'loading' });
    const session = loadSession();
    loading = session.then(() => stream?.snapshot);
    await session;
  }

  async function loadSession(): Promise<void> {
    const isLatest = startRead();
    const response = await readEditSession(role);
    if (!isLatest()) return;
    if (response.success) {
      continueSession(response.data);
      return;
    }
    close();
    showFailure(response);
    if (isServerFailure(response)) retryLater();
  }

  /** Continues the conversation that the service reports as active. */
  function continueSession(session: Fields): void {
    states.setConnectionStatus(role, 'idle');
    if (states.stateOf(role).error === loadError) states.change(role, { error: '' });
    if (isDesynced(role, session)) {
      states.change(role, { phase: 'resync' });
      stream?.skipSnapshot();
      return;
    }
    const sessionId = activeSessionOf(role, session);
    setSession(sessionId);
    if (sessionId) {
      openStream();
      return;
    }
    states.change(role, { phase: 'ready' });
    stream?.skipSnapshot();
    events.onUpdate(role);
  }

  /** Starts an empty journal for another session; the titles of the assistant's steps stay. */
  function setSession(sessionId: string | null): void {
    const { journal } = states.stateOf(role);
    if (journal.sessionId === sessionId) return;
    events.onReplace(role, sessionId);
    const { presentations } = journal;
    states.changeJournal(role, createJournal({ role, sessionId, presentations }));
  }

  /** Replaces the current stream by one that is not open yet. */
  function replaceStream(): RoleStream {
    close();
    stream = createRoleStream(states, role, { ...events, onReopen: followSession });
    return stream;
  }
  function openStream(): void {
    replaceStream().open();
    if (!states.hasPresentations()) void loadPresentations();
  }
  function close(): void {
    startRead();
    stopRetrying?.();
    stream?.close();
    stream = null;
  }

  /** Loads the titles of the assistant's steps. */
  async function loadPresentations(): Promise<void> {
    const response = await readPresentations();
    if (response.success) states.setPresentations(response.data['presentations']);
  }

  /**
   * The stream ends when another window starts a new conversation. That one must be known before its entries arrive, because
   * they do not belong to the old journal.
   */
  async function followSession(failures: number): Promise<boolean> {
    const isLatest = startRead();
    const response = await readEditSession(role);
    if (!isLatest()) return false;
    if (!response.success) {
      if (response.reason === 'runtime_offline' && failures >= FAILURES_BEFORE_OFFLINE)
        states.setConnectionStatus(role, 'offline');
      return false;
    }
    if (activeSessionOf(role, response.data) === states.stateOf(role).journal.sessionId) return true;
    continueSession(response.data);
    return false;
  }

  function showFailure(failure: KbFailure): void {
    if (failure.reason === 'edit_unavailable' || failure.reason === 'edit_disabled') {
      states.store.setState({ disabled: true, open: false });
      states.toast(UNAVAILABLE);
    }
    if (failure.reason === 'runtime_offline') states.setConnectionStatus(role, 'offline');
    loadError = editErrorText(failure);
    states.change(role, { phase: 'failed', error: loadError });
  }
  function retryLater(): void {
    const retry = () => {
      stopRetrying?.();
      void loadSession();
    };
    const timer = setTimeout(retry, RETRY_SESSION_MS);
    const stopListening = onReturn(retry);
    stopRetrying = () => {
      clearTimeout(timer);
      stopListening();
    };
  }

  async function startSession(): Promise<KbFailure | null> {
    const response = await startEditSession(role);
    if (!response.success) return response;
    setSession(textIn(response.data['sessionId']));
    // A closed stream is opened by the next request.
    if (stream) {
      openStream();
      stream.skipSnapshot();
    }
    return null;
  }

  return {
    connect,
    async catchUp() {
      if (!isConnected()) void connect();
      await Promise.race([loading, pause(READ_TIMEOUT_MS)]);
    },
    async ensureSession() {
      if (!hasSession() || !isConnected()) {
        // The service may have a conversation that this window does not know. Starting another one would end it.
        const response = await readEditSession(role);
        if (!response.success) return response;
        continueSession(response.data);
        if (isDesynced(role, response.data)) return DESYNCED;
        if (!hasSession()) {
          // A failed load has closed the stream, and `startSession` does not open another.
          if (!stream) replaceStream();
          return startSession();
        }
      }
      const isReceived = await Promise.race([stream?.snapshot, pause(READ_TIMEOUT_MS)]);
      return isReceived ? null : NO_SNAPSHOT;
    },
    startSession,
    isOpen: () => stream !== null,
    close,
  };
}
