import { Batcher } from '@/platform/batcher';
import { recordOrUndefined, type KbFailure } from '../../api/result';
import { openEventStream } from '../event-stream';
import { recordFrame } from '../frame-log';
import { applyFrame, prependHistory, sameScope } from '../journal/apply-frame';
import { textIn, type EditFrame } from '../journal/frames';
import { isLastTurnCut, type EditJournal } from '../journal/journal';
import type { SendTicket } from '../request/send-ticket';
import type { EditRole } from '../roles';
import { readOlder } from '../service';
import type { RoleStore } from './role-store';

/** Streamed text is collected for this long before it is applied. */
const BATCH_MS = 50;

const isStreamedText = (frame: EditFrame): boolean =>
  frame.type === 'assistant-delta' ||
  (frame.type === 'assistant-stream' && recordOrUndefined(frame['frame'])?.['type'] !== 'end');

export interface StreamEvents {
  /** Called when the role's page may be outdated: changes were published, or may have been while the client did not notice. */
  onPublished(changedRole: EditRole): void;
  /** Called after the conversation has changed, except for text that is being written. */
  onUpdate(): void;
  /** Called before connecting again, with the number of failures since the last message. False: try later. */
  beforeReconnect(failures: number): Promise<boolean>;
}

export interface RoleStream {
  /** Resolves to true after the first snapshot, to false if the stream is closed before it. */
  readonly snapshot: Promise<boolean>;
  close(): void;
}

/** Opens the event stream of a role's conversation, which updates the role's journal. */
export function openRoleStream(
  store: RoleStore,
  { onPublished, onUpdate, beforeReconnect }: StreamEvents,
): RoleStream {
  const { role } = store;
  let resolveSnapshot!: (isReceived: boolean) => void;
  const snapshot = new Promise<boolean>((resolve) => {
    resolveSnapshot = resolve;
  });

  function receive(frames: readonly EditFrame[]): void {
    let { journal } = store.state;
    for (const frame of frames) {
      // Null if entries before the frame are missing.
      const next = applyFrame(journal, frame);
      if (next) journal = next;
      else requestSnapshot();
      // Changes could not be saved because the page has changed meanwhile.
      const isStale = frame.type === 'edit.commit' && frame['status'] === 'stale';
      // `kind` names the changed document if that is not the one of the conversation.
      if ((frame.type === 'edit.published' || isStale) && sameScope(journal, frame))
        onPublished((textIn(frame['kind']) as EditRole | null) ?? role);
    }
    const hasSnapshot = frames.some(({ type }) => type === 'snapshot');
    store.change(hasSnapshot ? { journal, phase: 'ready' } : { journal });
    if (hasSnapshot) void completeSnapshot();
    else if (!frames.every(isStreamedText)) onUpdate();
  }

  async function completeSnapshot(): Promise<void> {
    if (isLogCut(store)) await loadOlder(store);
    resolveSnapshot(true);
    // Changes may have been saved while the client was not connected, or since the page was loaded: also in an earlier conversation.
    onPublished(role);
    // The snapshot lacks the result of the last save, which arrives right after it. `onUpdate` waits for that, or a request whose
    // changes were not saved would count as finished.
    setTimeout(onUpdate, BATCH_MS);
  }

  /** The service sends a snapshot on each connection. */
  function requestSnapshot(): void {
    if (store.state.connection === 'reloading') return;
    store.change({ connection: 'reloading' });
    stream.reconnect();
  }

  const batcher = new Batcher<EditFrame>(receive, BATCH_MS);
  store.change({ connection: 'connecting' });
  const stream = openEventStream(role, {
    beforeReconnect,
    open: () => store.change({ connection: 'ready' }),
    alive: () => (store.lastPingAt = Date.now()),
    frame(frame) {
      recordFrame(frame);
      batcher.add(frame);
      if (!isStreamedText(frame)) batcher.flush();
    },
    failed() {
      batcher.flush();
      store.change({ connection: 'reconnecting' });
    },
  });
  return {
    snapshot,
    close() {
      stream.close();
      batcher.flush();
      resolveSnapshot(false);
      store.change({ connection: 'idle' });
    },
  };
}

/** Whether the conversation has older entries that can contain the request. */
export function isBeforeLog(journal: EditJournal, { sessionId, after, state }: SendTicket): boolean {
  const firstSeq = journal.hasMore ? (journal.entries[0]?.seq ?? 0) : 0;
  // A stale request waits for a new conversation, whatever the log contains.
  return state !== 'stale' && sessionId === journal.sessionId && after + 1 < firstSeq;
}

/**
 * Whether older entries are needed: the start of the last turn, which tells its request and that it is running, or entries that can
 * contain a sent request.
 */
const isLogCut = ({ role, storage, state: { journal } }: RoleStore): boolean =>
  isLastTurnCut(journal) || storage.readTickets(role).some((ticket) => isBeforeLog(journal, ticket));

/** Loads older entries of the log, and continues while any are needed. Resolves to a failure or null. */
export async function loadOlder(store: RoleStore): Promise<KbFailure | null> {
  const { journal, loadingOlder } = store.state;
  if (!journal.hasMore || loadingOlder) return null;
  store.change({ loadingOlder: true });
  const response = await readOlder(store.role, journal.cursor, journal.oldestSeq);
  store.change({ loadingOlder: false });
  if (!response.success) return response;
  const current = store.state.journal;
  if (current.sessionId !== journal.sessionId) return null;
  const next = prependHistory(current, response.data);
  store.change({ journal: next });
  // A response without messages would be repeated forever.
  return isLogCut(store) && next.oldestSeq !== journal.oldestSeq ? loadOlder(store) : null;
}
