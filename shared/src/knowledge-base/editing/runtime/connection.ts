import { isServerFailure } from '@/core/http/lost-response';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { pause } from '@/platform/pause';
import { notSent, type KbFailure } from '../../api/result';
import { editErrorText, UNAVAILABLE } from '../error-texts';
import { textIn, type Fields } from '../journal/frames';
import { createJournal } from '../journal/journal';
import { parseToolDescriptions } from '../journal/tools';
import {
  activeSessionOf,
  isDesynced,
  readEditSession,
  readToolDescriptions,
  startEditSession,
} from '../service';
import type { RoleStore } from './role-store';
import { openRoleStream, type RoleStream, type StreamEvents } from './role-stream';

/** A broken stream must have failed this many times before the service is shown as offline, if it reports that. */
const FAILURES_BEFORE_OFFLINE = 3;
const RETRY_SESSION_MS = 15_000;
const NO_SNAPSHOT = notSent({ error: 'no snapshot', status: 0 });
const DESYNCED: KbFailure = { ...notSent({ error: 'desynced', status: 0 }), reason: 'edit_session_desynced' };

interface ConnectionEvents extends Pick<StreamEvents, 'onPublished' | 'onUpdate'> {
  /** Called before the journal changes to this conversation; null if the service has none any more. */
  onReplace(sessionId: string | null): void;
}

/**
 * Connects a role to its conversation, which the service calls a session. Other windows can replace the conversation at any
 * time.
 */
export interface Connection {
  /** Finds the current conversation and opens its stream. */
  connect(): Promise<void>;
  /** Resolves once the journal is up to date, or could not be updated. */
  catchUp(): Promise<void>;
  /**
   * Makes sure that there is a conversation to send to, and starts one if necessary. Resolves to a failure or null. Waits
   * for the snapshot of an existing one, because an older request with the same text would otherwise count as the new one.
   */
  prepareToSend(): Promise<KbFailure | null>;
  /** Starts a new conversation; the service keeps the current one if that is empty. */
  startSession(): Promise<KbFailure | null>;
  /** False before `connect`, after it has failed, and after `close`. */
  isOpen(): boolean;
  close(): void;
}

export function createConnection(store: RoleStore, events: ConnectionEvents): Connection {
  const { role } = store;
  let isOpen = false;
  /** Null while closed, while the conversation is being found, and if there is none. */
  let stream: RoleStream | null = null;
  /** Resolves to true once the journal is up to date, to false if the stream is closed before. */
  let loading = Promise.resolve(false);
  /** Makes earlier reads of the session outdated. */
  const sessionRead = latestRun();
  let stopRetrying: (() => void) | undefined;
  /** The error shown because the conversation could not be read; cleared once it is. */
  let readError: string | undefined;

  const hasSession = (): boolean => store.state.journal.sessionId !== null;
  /** Not while the stream is interrupted: another window may have replaced the conversation. */
  const isConnected = (): boolean =>
    stream !== null && ['ready', 'connecting'].includes(store.state.connection);

  async function connect(): Promise<void> {
    if (store.panel.getState().disabled) return;
    close();
    if (!store.state.rows.length) store.change({ phase: 'loading' });
    await findSession();
  }

  async function findSession(): Promise<void> {
    isOpen = true;
    const isLatest = sessionRead.start();
    const response = await readEditSession(role);
    if (!isLatest()) return;
    if (response.success) {
      openSession(response.data);
      return;
    }
    close();
    showFailure(response);
    if (isServerFailure(response)) retryLater();
  }

  /** Opens the conversation that the service reports as active. Returns a failure if it needs a resync first. */
  function openSession(response: Fields): KbFailure | null {
    const { error } = store.state;
    store.change({ connection: 'idle', error: error === readError ? '' : error });
    if (isDesynced(role, response)) {
      store.change({ phase: 'resync' });
      return DESYNCED;
    }
    switchJournal(activeSessionOf(role, response));
    if (hasSession()) openStream();
    else {
      // Otherwise the stream of the lost conversation would reconnect again and again.
      stream?.close();
      stream = null;
      store.change({ phase: 'ready' });
      events.onUpdate();
    }
    return null;
  }

  /** Starts an empty journal if the conversation is another one. */
  function switchJournal(sessionId: string | null): void {
    const { journal } = store.state;
    if (journal.sessionId === sessionId) return;
    events.onReplace(sessionId);
    const { toolDescriptions } = journal;
    store.change({ journal: createJournal({ role, sessionId, toolDescriptions }) });
  }

  function openStream(): void {
    close();
    isOpen = true;
    stream = openRoleStream(store, { ...events, beforeReconnect });
    loading = stream.snapshot;
    if (!store.state.journal.toolDescriptions.size) void loadToolDescriptions();
  }
  function close(): void {
    isOpen = false;
    // A pending read would open the stream again.
    sessionRead.cancel();
    stopRetrying?.();
    stream?.close();
    stream = null;
  }

  async function loadToolDescriptions(): Promise<void> {
    const response = await readToolDescriptions();
    if (!response.success) return;
    const toolDescriptions = parseToolDescriptions(response.data['presentations']);
    store.change({ journal: { ...store.state.journal, toolDescriptions } });
  }

  /**
   * Whether the stream may reconnect now; if not, it asks again later. If another window has started a new conversation, this opens a
   * stream for that one and closes the old stream.
   */
  async function beforeReconnect(failures: number): Promise<boolean> {
    const isLatest = sessionRead.start();
    const response = await readEditSession(role);
    if (!isLatest()) return false;
    if (!response.success) {
      if (response.reason === 'runtime_offline' && failures >= FAILURES_BEFORE_OFFLINE)
        store.change({ connection: 'offline' });
      return false;
    }
    if (activeSessionOf(role, response.data) === store.state.journal.sessionId) return true;
    openSession(response.data);
    return false;
  }

  function showFailure(failure: KbFailure): void {
    if (failure.reason === 'edit_unavailable' || failure.reason === 'edit_disabled') {
      store.panel.setState({ disabled: true });
      store.toast(UNAVAILABLE);
    }
    if (failure.reason === 'runtime_offline') store.change({ connection: 'offline' });
    readError = editErrorText(failure);
    store.change({ phase: 'failed', error: readError });
  }
  function retryLater(): void {
    const retry = () => {
      stopRetrying?.();
      void findSession();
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
    switchJournal(textIn(response.data['sessionId']));
    openStream();
    // A new conversation is empty, so there is no need to wait for its snapshot.
    loading = Promise.resolve(true);
    return null;
  }

  /** Resolves to false if loading takes too long or the stream is closed. */
  const waitUntilLoaded = (): Promise<boolean> =>
    Promise.race([loading, pause(READ_TIMEOUT_MS).then(() => false)]);

  return {
    connect,
    async catchUp() {
      if (!isConnected()) await connect();
      await waitUntilLoaded();
    },
    async prepareToSend() {
      if (!hasSession() || !isConnected()) {
        // The service may have a conversation that this window does not know. Starting another one would end it.
        const response = await readEditSession(role);
        const failure = response.success ? openSession(response.data) : response;
        if (failure) return failure;
        if (!hasSession()) return startSession();
      }
      return (await waitUntilLoaded()) ? null : NO_SNAPSHOT;
    },
    startSession,
    isOpen: () => isOpen,
    close,
  };
}
