import { isUnconfirmed } from '@/core/http/lost-response';
import { READ_LIMIT } from '@/core/time-limits';
import { Gathering } from '@/platform/gather';
import { latestRun } from '@/platform/latest-run';
import { onReturn } from '@/platform/on-return';
import { pause } from '@/platform/pause';
import { recordOf, type KbFailure } from '../../api/result';
import { editErrorText, OFFLINE, UNAVAILABLE } from '../error-texts';
import { openEventStream, type EditStream } from '../event-stream';
import { recordFrame } from '../frame-log';
import { applyFrame, keepAcross } from '../journal/apply-frame';
import type { EditFrame, Fields } from '../journal/frames';
import { createJournal } from '../journal/journal';
import { textIn } from '../journal/read-event';
import type { EditRole } from '../roles';
import { readEditSession, readPresentations, startEditSession } from '../service';
import type { ConnectionStatus, EditRuntimeOptions } from './contract';
import type { RoleStates } from './role-states';

/** Pieces of text wait for each other this long. */
const TOGETHER = 50;
/** After so many failures in a row it may be more than the line. */
const SUSPICIOUS = 3;
const LOOK_UP_AGAIN_MS = 15_000;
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

const isPiece = (frame: EditFrame): boolean =>
  frame.type === 'assistant-delta' ||
  (frame.type === 'assistant-stream' && recordOf(frame['frame'])?.['type'] !== 'end');

export interface Connecting {
  /** Takes up the conversation of the role on screen, if there is one. */
  connectRole(role: EditRole): Promise<void>;
  /**
   * Finds the conversation to write to, or begins one; gives what stood in the way. An existing conversation must have sent
   * its snapshot: without one, old entries pass for the answer to a new request.
   */
  begin(role: EditRole): Promise<KbFailure | null>;
  /** Begins a new conversation, unless nothing has been said in the present one. */
  startRoleSession(role: EditRole): Promise<KbFailure | null>;
  /** Whose stream is open, or about to be. */
  connectedRole(): EditRole | null;
  /** When the role's stream last gave a sign of life. */
  lastPingAt(role: EditRole): number;
  close(): void;
}

interface Listening {
  role: EditRole;
  stream: EditStream | null;
  frames: Gathering<EditFrame>;
  /** True once the first snapshot is there, false when the stream is closed before. */
  snapshot: Promise<boolean>;
  settleSnapshot(hasCome: boolean): void;
}

export function createConnecting(
  states: RoleStates,
  { onPublished, toast }: EditRuntimeOptions,
  /** A snapshot of the role has come, or somebody's request. */
  onNews: (role: EditRole) => void,
): Connecting {
  const openings = latestRun();
  const heard = new Map<EditRole, number>();
  /** What was said when a conversation could not be found; it no longer holds once one is. */
  const refusals = new Map<EditRole, string>();
  let current: Listening | null = null;
  let stopRetrying: (() => void) | undefined;
  let areNamed = false;

  const setConnectionStatus = (role: EditRole, status: ConnectionStatus) =>
    states.change(role, { connection: { status, text: TEXTS[status] ?? '' } });

  function receive(role: EditRole, frames: readonly EditFrame[]): void {
    const before = states.roleBucket(role).journal;
    let journal = before;
    for (const frame of frames) {
      const applied = applyFrame(journal, frame);
      const isSnapshot = frame.type === 'snapshot';
      const wasWaiting = journal.pendingUser !== null;
      journal = isSnapshot ? keepAcross(journal, applied.journal) : applied.journal;
      for (const effect of applied.effects) {
        if (effect.type === 'refresh') onPublished(effect.event);
        if (effect.type !== 'resync' || states.roleBucket(role).connection.status === 'resyncing') continue;
        setConnectionStatus(role, 'resyncing');
        current?.stream?.reopen();
      }
      if (!isSnapshot) continue;
      // Something may have been saved while nobody listened, also since the page beside the conversation was read.
      if (journal.records.length || wasWaiting) onPublished({ type: 'edit.published', role });
    }
    states.changeJournal(role, journal);
    const isAnew = frames.some(({ type }) => type === 'snapshot');
    if (isAnew) {
      states.change(role, { phase: 'ready' });
      if (current?.role === role) current.settleSnapshot(true);
    }
    if (isAnew || frames.some(({ event }) => recordOf(event)?.['type'] === 'user/message')) onNews(role);
  }

  function listen(role: EditRole): Listening {
    let settleSnapshot!: Listening['settleSnapshot'];
    const snapshot = new Promise<boolean>((settle) => {
      settleSnapshot = settle;
    });
    const frames = new Gathering<EditFrame>((pieces) => receive(role, pieces), TOGETHER);
    return (current = { role, stream: null, frames, snapshot, settleSnapshot });
  }

  function close(): void {
    openings();
    stopRetrying?.();
    if (!current) return;
    const { role, stream, frames, settleSnapshot } = current;
    stream?.close();
    frames.flush();
    settleSnapshot(false);
    current = null;
    setConnectionStatus(role, 'idle');
  }

  function subscribeRole(role: EditRole): void {
    close();
    const mine = listen(role);
    const { frames } = mine;
    setConnectionStatus(role, 'connecting');
    let isReopened = false;
    mine.stream = openEventStream(role, {
      open() {
        setConnectionStatus(role, 'ready');
        if (isReopened) void renew(role);
        isReopened = true;
      },
      alive: () => void heard.set(role, Date.now()),
      frame(frame) {
        recordFrame(frame);
        frames.add(frame);
        if (!isPiece(frame)) frames.flush();
      },
      failed(failures) {
        frames.flush();
        setConnectionStatus(role, 'reconnecting');
        if (failures >= SUSPICIOUS) void recheckSession(role);
      },
    });
    if (!areNamed) void loadPresentations();
  }

  async function loadPresentations(): Promise<void> {
    areNamed = true;
    const answer = await readPresentations();
    areNamed = answer.success;
    if (answer.success) states.name(answer.data['presentations']);
  }

  async function recheckSession(role: EditRole): Promise<void> {
    const answer = await readEditSession(role);
    if (!answer.success && answer.reason === 'runtime_offline' && current?.role === role)
      setConnectionStatus(role, 'offline');
  }

  /** Another conversation has another log; what the assistant's steps are called holds for all. */
  function take(role: EditRole, sessionId: string | null): void {
    const { journal } = states.roleBucket(role);
    if (journal.sessionId === sessionId) return;
    const { presentations } = journal;
    states.changeJournal(role, createJournal({ role, sessionId, presentations }));
  }

  function refuse(role: EditRole, failure: KbFailure): void {
    if (failure.reason === 'edit_unavailable' || failure.reason === 'edit_disabled') {
      states.store.setState({ disabled: true, open: false });
      toast(UNAVAILABLE);
    }
    if (failure.reason === 'runtime_offline') setConnectionStatus(role, 'offline');
    const error = editErrorText(failure);
    refusals.set(role, error);
    states.change(role, { phase: 'ready', error });
  }

  /** Goes on with the conversation that the service has of the role. */
  function adopt(role: EditRole, { active, desynced }: Fields): void {
    setConnectionStatus(role, 'idle');
    if (states.roleBucket(role).error === refusals.get(role)) states.change(role, { error: '' });
    const sessionId = textIn(recordOf(active)?.[role]);
    if (sessionId && Array.isArray(desynced) && desynced.map(textIn).includes(sessionId)) {
      states.change(role, { phase: 'resync' });
      return;
    }
    take(role, sessionId);
    if (!sessionId) states.change(role, { phase: 'ready' });
    else if (states.currentRole() === role) subscribeRole(role);
  }

  /** A stream ends when another window begins a new conversation, and goes on with that one. */
  async function renew(role: EditRole): Promise<void> {
    const answer = await readEditSession(role);
    if (!answer.success || current?.role !== role) return;
    const sessionId = textIn(recordOf(answer.data['active'])?.[role]);
    if (sessionId && sessionId !== states.roleBucket(role).journal.sessionId) adopt(role, answer.data);
  }

  async function startRoleSession(role: EditRole): Promise<KbFailure | null> {
    const answer = await startEditSession(role);
    if (!answer.success) return answer;
    take(role, textIn(answer.data['sessionId']));
    // Who has gone on to another page meanwhile listens to that one.
    if (states.currentRole() === role) {
      subscribeRole(role);
      // Nothing has been said in it yet.
      current?.settleSnapshot(true);
    }
    return null;
  }

  async function lookUp(role: EditRole): Promise<void> {
    const isLatest = openings();
    const answer = await readEditSession(role);
    if (!isLatest()) return;
    if (answer.success) {
      adopt(role, answer.data);
      return;
    }
    close();
    refuse(role, answer);
    if (isUnconfirmed(answer)) retryLater(role);
  }

  function retryLater(role: EditRole): void {
    const retry = () => {
      stopRetrying?.();
      void lookUp(role);
    };
    const timer = setTimeout(retry, LOOK_UP_AGAIN_MS);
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
      listen(role);
      if (!states.roleBucket(role).rows.length) states.change(role, { phase: 'loading' });
      await lookUp(role);
    },
    async begin(role) {
      const isKnown = () => states.roleBucket(role).journal.sessionId !== null;
      const wasKnown = isKnown();
      const isOnScreen = () => states.currentRole() === role;
      if (!wasKnown || (isOnScreen() && current?.role !== role)) {
        // Another window, or a panel that was left, may have begun one meanwhile: a new one would end it.
        const answer = await readEditSession(role);
        if (!answer.success) return answer;
        adopt(role, answer.data);
        if (!isKnown()) return startRoleSession(role);
      }
      if (current?.role !== role) return wasKnown && !isOnScreen() ? null : NO_SNAPSHOT;
      const hasCome = await Promise.race([current.snapshot, pause(READ_LIMIT)]);
      return hasCome ? null : NO_SNAPSHOT;
    },
    startRoleSession,
    connectedRole: () => current?.role ?? null,
    lastPingAt: (role) => heard.get(role) ?? 0,
    close,
  };
}
