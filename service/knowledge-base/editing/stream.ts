import type { Call } from '../../core/call';
import { SECOND } from '../../core/clock';
import { eventStream, type StreamControl } from '../../core/stream';
import { listen } from './listeners';
import type { EditSession, LogEntry } from './records';
import { carryOn, dueAt } from './run';

const SIGN_OF_LIFE = 10 * SECOND;
const MESSAGES = 40;

const isMessage = ({ type }: LogEntry): boolean => /\/(?:message|call|result)$/.test(type);

/** The end of a log from its so many last messages on. */
export function lastOf(log: LogEntry[], most = MESSAGES): { records: LogEntry[]; hasMore: boolean } {
  const first = log.filter(isMessage).at(-most);
  const from = first ? log.indexOf(first) : 0;
  return { records: log.slice(from), hasMore: log.slice(0, from).some(isMessage) };
}

const snapshotOf = ({ log, writing, pieces, turn }: EditSession) => ({
  type: 'snapshot',
  ...lastOf(log),
  cursor: log.length,
  assistantStream: writing || null,
  assistantStreamSeq: pieces,
  assistantStreamTurn: turn,
  assistantStreamStep: 1,
});

/** Everything that happens in a session from now on, beginning with how it stands. */
export const follow = (call: Call, session: EditSession): Response =>
  eventStream(call, async function* frames({ signal }: StreamControl) {
    const { world, clock } = call;
    const { listener, leave } = listen(world, session.id);
    let lifeSign = clock.now() + SIGN_OF_LIFE;
    try {
      yield { data: snapshotOf(session) };
      // The log does not tell of it, and whoever comes now may have missed it.
      const { saved, turn } = session;
      if (saved?.turn === turn) yield { data: saved.frame };
      for (;;) {
        for (let frame = listener.frames.shift(); frame; frame = listener.frames.shift())
          yield { data: frame };
        if (listener.ended || signal.aborted) return;
        const due = Math.min(dueAt(session), lifeSign);
        const woken = await sleep(due);
        if (clock.now() >= lifeSign) {
          lifeSign = clock.now() + SIGN_OF_LIFE;
          yield { comment: 'ping' };
        }
        if (!woken) carryOn(world, session, due);
      }
    } finally {
      leave();
    }

    /** Until then, or until there is something to send or nobody to send it to. */
    async function sleep(until: number): Promise<boolean> {
      const nap = new AbortController();
      const wake = () => nap.abort();
      listener.wake = wake;
      signal.addEventListener('abort', wake, { once: true });
      await clock.until(until, nap.signal);
      const isPatient = session.question !== null || until !== dueAt(session);
      // Where time stands still the assistant hurries, but nothing else happens by itself.
      if (!nap.signal.aborted && clock.now() < until && isPatient)
        await new Promise((resolve) => nap.signal.addEventListener('abort', resolve, { once: true }));
      signal.removeEventListener('abort', wake);
      return nap.signal.aborted;
    }
  });
