import type { Call } from './call';
import { ConnectionLost } from './faults';

/** One frame of an event stream; without an `id` or `event` those lines are left out. */
export interface Frame {
  id?: string;
  event?: string;
  /** A record is written as JSON, a text as it is. */
  data?: unknown;
  /** A line that readers skip, to keep the connection alive. */
  comment?: string;
}

export interface StreamControl {
  /** Aborted once the reader has gone. */
  signal: AbortSignal;
  /**
   * Lets the service's time pass since the last pause; false when the reader has gone meanwhile. Frames thus have
   * fixed times from the stream's start on, however slowly they are read.
   */
  pause(ms: number): Promise<boolean>;
}

function write({ id, event, data, comment }: Frame): string {
  const lines = comment === undefined ? [] : [`: ${comment}`];
  if (id !== undefined) lines.push(`id: ${id}`);
  if (event !== undefined) lines.push(`event: ${event}`);
  if (data !== undefined) {
    const text = typeof data === 'string' ? data : JSON.stringify(data);
    lines.push(...text.split('\n').map((line) => `data: ${line}`));
  }
  return `${lines.join('\n')}\n\n`;
}

/** Answers with the frames that the generator yields, each as soon as it is there. */
export function eventStream(
  call: Call,
  frames: (control: StreamControl) => AsyncIterable<Frame> | Iterable<Frame>,
): Response {
  const gone = new AbortController();
  let due = call.clock.now();
  const control: StreamControl = {
    signal: gone.signal,
    async pause(ms) {
      due += ms;
      await call.clock.until(due, gone.signal);
      return !gone.signal.aborted;
    },
  };
  const encoder = new TextEncoder();
  let left = call.cutAfter ?? Infinity;
  let source: AsyncIterator<Frame> | Iterator<Frame>;
  const body = new ReadableStream<Uint8Array>({
    start() {
      const all = frames(control);
      source = Symbol.asyncIterator in all ? all[Symbol.asyncIterator]() : all[Symbol.iterator]();
    },
    async pull(controller) {
      if (left <= 0) {
        gone.abort();
        controller.error(new ConnectionLost());
        return;
      }
      const next = await source.next();
      if (gone.signal.aborted) return;
      if (next.done) controller.close();
      else controller.enqueue(encoder.encode(write(next.value)));
      left -= 1;
    },
    async cancel() {
      gone.abort();
      await source.return?.();
    },
  });
  return new Response(body, {
    headers: { 'content-type': 'text/event-stream; charset=utf-8', 'cache-control': 'no-cache' },
  });
}
