import { eventStream, SECOND, type Call, type StreamControl } from '../../core';
import { listen } from './listeners';
import type { EditSession, LogEntry } from './records';
import { runDueSteps, dueAt } from './turns';

const PING_INTERVAL = 10 * SECOND;
const MESSAGES_IN_SNAPSHOT = 40;

const isMessage = ({ type }: LogEntry): boolean => /\/(?:message|call|result)$/.test(type);

/** The end of a log, starting with its last `most` messages. */
export function latestRecords(
  log: LogEntry[],
  most = MESSAGES_IN_SNAPSHOT,
): { records: LogEntry[]; hasMore: boolean } {
  const first = log.filter(isMessage).at(-most);
  const from = first ? log.indexOf(first) : 0;
  return { records: log.slice(from), hasMore: log.slice(0, from).some(isMessage) };
}

const snapshotOf = ({ log, writing, pieces, turn }: EditSession) => ({
  type: 'snapshot',
  ...latestRecords(log),
  cursor: log.length,
  assistantStream: writing || null,
  assistantStreamSeq: pieces,
  assistantStreamTurn: turn,
  assistantStreamStep: 1,
});

/** Streams the events of a session, starting with a snapshot. */
export const follow = (call: Call, session: EditSession): Response =>
  eventStream(call, async function* frames({ signal }: StreamControl) {
    const { world, clock } = call;
    const { listener, leave } = listen(world, session.id);
    let nextPing = clock.now() + PING_INTERVAL;
    try {
      yield { data: snapshotOf(session) };
      // The result of the last save is not in the log.
      const { saved, turn } = session;
      if (saved?.turn === turn) yield { data: saved.frame };
      for (;;) {
        for (let frame = listener.frames.shift(); frame; frame = listener.frames.shift())
          yield { data: frame };
        if (listener.ended || signal.aborted) return;
        const due = Math.min(dueAt(session), nextPing);
        const woken = await sleep(due);
        if (clock.now() >= nextPing) {
          nextPing = clock.now() + PING_INTERVAL;
          yield { comment: 'ping' };
        }
        if (!woken) runDueSteps(world, session, due);
      }
    } finally {
      leave();
    }

    /** Waits until the given time, new frames, or the end of the stream. Returns true when woken early. */
    async function sleep(until: number): Promise<boolean> {
      const interrupt = new AbortController();
      const wake = () => interrupt.abort();
      listener.wake = wake;
      signal.addEventListener('abort', wake, { once: true });
      // The frozen clock of tests never waits. That is right for the steps of an answer, but not for pings and questions.
      const isNextStep = session.question === null && until === dueAt(session);
      await (isNextStep ? clock.until : clock.reach)(until, interrupt.signal);
      signal.removeEventListener('abort', wake);
      return interrupt.signal.aborted;
    }
  });
