import { Batcher } from '@/platform/batcher';
import { recordOrUndefined } from '../../api/result';
import { openEventStream, type EditStream } from '../event-stream';
import { recordFrame } from '../frame-log';
import { applyFrame } from '../journal/apply-frame';
import type { EditFrame, PublishedFrame } from '../journal/frames';
import { keepLocalState } from '../journal/snapshot';
import type { EditRole } from '../roles';
import type { RoleStates } from './role-states';

/** Streamed text is collected for this long before it is applied. */
const BATCH_MS = 50;

const isStreamedText = (frame: EditFrame): boolean =>
  frame.type === 'assistant-delta' ||
  (frame.type === 'assistant-stream' && recordOrUndefined(frame['frame'])?.['type'] !== 'end');

export interface UpdateEvents {
  /** Called after changes were published that the page may show, and when such an event may have been missed. */
  onPublished(event: PublishedFrame): void;
  /** Called after the role's conversation has changed, except for text that is being written. */
  onUpdate(role: EditRole): void;
}
interface StreamEvents extends UpdateEvents {
  /**
   * Called before the stream is opened again, with the number of failures since the last message. False if the service cannot
   * be reached, or if another stream has replaced this one.
   */
  onReopen(failures: number): Promise<boolean>;
}

/** The event stream of a role's conversation, which updates the role's journal. */
export interface RoleStream {
  readonly role: EditRole;
  /** Resolves to true after the first snapshot, to false if the stream is closed before it. */
  readonly snapshot: Promise<boolean>;
  open(): void;
  /** Resolves `snapshot` to true without one, for example because the conversation is new. */
  skipSnapshot(): void;
  close(): void;
}

/** Creates a stream that is not open yet. */
export function createRoleStream(
  states: RoleStates,
  role: EditRole,
  { onPublished, onUpdate, onReopen }: StreamEvents,
): RoleStream {
  let stream: EditStream | null = null;
  let resolveSnapshot!: (isReceived: boolean) => void;
  const snapshot = new Promise<boolean>((resolve) => {
    resolveSnapshot = resolve;
  });
  const frames = new Batcher<EditFrame>(receive, BATCH_MS);

  /** Applies received frames to the journal and reports published changes. */
  function receive(received: readonly EditFrame[]): void {
    let { journal } = states.stateOf(role);
    let hasSnapshot = false;
    for (const frame of received) {
      const before = journal;
      const { journal: next, effects } = applyFrame(before, frame);
      journal = next;
      for (const effect of effects) {
        if (effect.type === 'refresh') onPublished(effect.event);
        if (effect.type === 'gap') requestSnapshot();
      }
      if (frame.type !== 'snapshot') continue;
      hasSnapshot = true;
      journal = keepLocalState(before, next);
      // Changes may have been saved while the client was not connected, or since the page was loaded.
      if (journal.records.length || before.pendingUser) onPublished({ type: 'edit.published', role });
    }
    states.changeJournal(role, journal);
    if (hasSnapshot) {
      states.change(role, { phase: 'ready' });
      resolveSnapshot(true);
    }
    // The result of the last save follows a snapshot. Without it, an unsaved request would count as finished.
    if (hasSnapshot) setTimeout(() => onUpdate(role), BATCH_MS);
    else if (!received.every(isStreamedText)) onUpdate(role);
  }

  /** The service sends a snapshot on each connection. */
  function requestSnapshot(): void {
    if (states.stateOf(role).connection.status === 'reloading') return;
    states.setConnectionStatus(role, 'reloading');
    stream?.reopen();
  }

  return {
    role,
    snapshot,
    open() {
      states.setConnectionStatus(role, 'connecting');
      stream = openEventStream(role, {
        reopen: onReopen,
        open: () => states.setConnectionStatus(role, 'ready'),
        alive: () => states.lastPingAt.set(role, Date.now()),
        frame(frame) {
          recordFrame(frame);
          frames.add(frame);
          if (!isStreamedText(frame)) frames.flush();
        },
        failed() {
          frames.flush();
          states.setConnectionStatus(role, 'reconnecting');
        },
      });
    },
    skipSnapshot: () => resolveSnapshot(true),
    close() {
      stream?.close();
      frames.flush();
      resolveSnapshot(false);
      states.setConnectionStatus(role, 'idle');
    },
  };
}
