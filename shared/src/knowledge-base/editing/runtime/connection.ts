import { isServerFailure } from '@/core/http/lost-response';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import { Batcher } from '@/platform/batcher';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { pause } from '@/platform/pause';
import { recordOrUndefined, type KbFailure } from '../../api/result';
import { editErrorText, OFFLINE, UNAVAILABLE } from '../error-texts';
import { openEventStream, type EditStream } from '../event-stream';
import { recordFrame } from '../frame-log';
import { applyFrame } from '../journal/apply-frame';
import type { EditFrame, Fields, PublishedFrame } from '../journal/frames';
import { createJournal } from '../journal/journal';
import { textIn } from '../journal/read-event';
import { keepLocalState } from '../journal/snapshot';
import type { EditRole } from '../roles';
import { readEditSession, readPresentations, startEditSession } from '../service';
import type { ConnectionStatus, RoleStates } from './role-states';

/** Streamed text is collected for this long before it is applied. */
const BATCH_MS = 50;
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
const TEXTS: Partial<Record<ConnectionStatus, string>> = {
  connecting: '正在连接对话…',
  reconnecting: '连接断了，正在重连…',
  resyncing: '正在重新同步…',
  offline: OFFLINE,
};

const isStreamedText = (frame: EditFrame): boolean =>
  frame.type === 'assistant-delta' ||
  (frame.type === 'assistant-stream' && recordOrUndefined(frame['frame'])?.['type'] !== 'end');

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
  /** Time of the last message or heartbeat of the role's stream. */
  lastPingAt(role: EditRole): number;
  close(): void;
}

export interface ConnectionEvents {
  /** Called after changes were published that the page may show, and when such an event may have been missed. */
  onPublished(event: PublishedFrame): void;
  /** Called after a snapshot or a new user message of the role. */
  onUpdate(role: EditRole): void;
}

interface RoleStream {
  role: EditRole;
  stream: EditStream | null;
  frames: Batcher<EditFrame>;
  /** Resolves to true after the first snapshot, to false if the stream is closed before it. */
  snapshot: Promise<boolean>;
  resolveSnapshot(isReceived: boolean): void;
}

/**
 * Connects to the conversation of the visible role: `loadSession` asks the service which conversation is active,
 * `continueSession` adopts it, `subscribeRole` opens its event stream, and `receive` applies the messages.
 */
export function createConnection(
  states: RoleStates,
  { onPublished, onUpdate }: ConnectionEvents,
): EditConnection {
  const startSessionRead = latestRun();
  const lastPings = new Map<EditRole, number>();
  /** Errors shown because a conversation could not be loaded; cleared once it is. */
  const sessionErrors = new Map<EditRole, string>();
  let current: RoleStream | null = null;
  let stopRetrying: (() => void) | undefined;
  let hasPresentations = false;

  const setConnectionStatus = (role: EditRole, status: ConnectionStatus) =>
    states.change(role, { connection: { status, text: TEXTS[status] ?? '' } });

  /** Applies received messages to the role's journal and reports published changes. */
  function receive(role: EditRole, frames: readonly EditFrame[]): void {
    const before = states.roleBucket(role).journal;
    let journal = before;
    for (const frame of frames) {
      const applied = applyFrame(journal, frame);
      const isSnapshot = frame.type === 'snapshot';
      const hadPendingMessage = journal.pendingUser !== null;
      journal = isSnapshot ? keepLocalState(journal, applied.journal) : applied.journal;
      for (const effect of applied.effects) {
        if (effect.type === 'refresh') onPublished(effect.event);
        if (effect.type !== 'resync' || states.roleBucket(role).connection.status === 'resyncing') continue;
        setConnectionStatus(role, 'resyncing');
        current?.stream?.reopen();
      }
      if (!isSnapshot) continue;
      // Changes may have been saved while the client was not connected, or since the page was loaded.
      if (journal.records.length || hadPendingMessage) onPublished({ type: 'edit.published', role });
    }
    states.changeJournal(role, journal);
    const hasSnapshot = frames.some(({ type }) => type === 'snapshot');
    if (hasSnapshot) {
      states.change(role, { phase: 'ready' });
      if (current?.role === role) current.resolveSnapshot(true);
    }
    if (hasSnapshot || frames.some(({ event }) => recordOrUndefined(event)?.['type'] === 'user/message'))
      onUpdate(role);
  }

  /** Replaces the current stream by one that is not connected yet. */
  function createRoleStream(role: EditRole): RoleStream {
    let resolveSnapshot!: RoleStream['resolveSnapshot'];
    const snapshot = new Promise<boolean>((resolve) => {
      resolveSnapshot = resolve;
    });
    const frames = new Batcher<EditFrame>((pieces) => receive(role, pieces), BATCH_MS);
    return (current = { role, stream: null, frames, snapshot, resolveSnapshot });
  }

  function close(): void {
    // Starts no read: only makes the responses of earlier ones outdated.
    startSessionRead();
    stopRetrying?.();
    if (!current) return;
    const { role, stream, frames, resolveSnapshot } = current;
    stream?.close();
    frames.flush();
    resolveSnapshot(false);
    current = null;
    setConnectionStatus(role, 'idle');
  }

  function subscribeRole(role: EditRole): void {
    close();
    const roleStream = createRoleStream(role);
    const { frames } = roleStream;
    setConnectionStatus(role, 'connecting');
    let isReopened = false;
    roleStream.stream = openEventStream(role, {
      open() {
        setConnectionStatus(role, 'ready');
        if (isReopened) void followNewSession(role);
        isReopened = true;
      },
      alive: () => void lastPings.set(role, Date.now()),
      frame(frame) {
        recordFrame(frame);
        frames.add(frame);
        if (!isStreamedText(frame)) frames.flush();
      },
      failed(failures) {
        frames.flush();
        setConnectionStatus(role, 'reconnecting');
        if (failures >= FAILURES_BEFORE_RECHECK) void recheckSession(role);
      },
    });
    if (!hasPresentations) void loadPresentations();
  }

  /** Loads the titles of the assistant's steps, once. */
  async function loadPresentations(): Promise<void> {
    hasPresentations = true;
    const response = await readPresentations();
    hasPresentations = response.success;
    if (response.success) states.setPresentations(response.data['presentations']);
  }

  /** Shows it if the service itself is offline. */
  async function recheckSession(role: EditRole): Promise<void> {
    const response = await readEditSession(role);
    if (!response.success && response.reason === 'runtime_offline' && current?.role === role)
      setConnectionStatus(role, 'offline');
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
    if (failure.reason === 'runtime_offline') setConnectionStatus(role, 'offline');
    const error = editErrorText(failure);
    sessionErrors.set(role, error);
    states.change(role, { phase: 'ready', error });
  }

  /** Continues the role's conversation that the service reports as active. */
  function continueSession(role: EditRole, { active, desynced }: Fields): void {
    setConnectionStatus(role, 'idle');
    if (states.roleBucket(role).error === sessionErrors.get(role)) states.change(role, { error: '' });
    const sessionId = textIn(recordOrUndefined(active)?.[role]);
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
    const sessionId = textIn(recordOrUndefined(response.data['active'])?.[role]);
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
      // A new conversation is empty and needs no snapshot.
      current?.resolveSnapshot(true);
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
      close();
      createRoleStream(role);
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
    lastPingAt: (role) => lastPings.get(role) ?? 0,
    close,
  };
}
