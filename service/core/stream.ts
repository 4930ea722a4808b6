import type { Call } from './call';
import { ConnectionLost } from './faults';

/** One frame of an event stream; a missing `id` or `event` omits that line. */
export interface Frame {
  id?: string;
  event?: string;
  /** A record is written as JSON, a string as it is. */
  data?: unknown;
  /** A comment line that readers skip; keeps the connection alive. */
  comment?: string;
}

export interface StreamControl {
  /** Aborted when the reader disconnects. */
  signal: AbortSignal;
  /**
   * Waits until this much service time has passed since the last pause; resolves to false when the reader has
   * disconnected. Frame times are relative to the stream's start, so a slow reader does not shift them.
   */
  pause(ms: number): Promise<boolean>;
}

function serialize({ id, event, data, comment }: Frame): string {
  const lines = comment === undefined ? [] : [`: ${comment}`];
  if (id !== undefined) lines.push(`id: ${id}`);
  if (event !== undefined) lines.push(`event: ${event}`);
  if (data !== undefined) {
    const text = typeof data === 'string' ? data : JSON.stringify(data);
    lines.push(...text.split('\n').map((line) => `data: ${line}`));
  }
  return `${lines.join('\n')}\n\n`;
}

/** Streams the frames of the generator, each as soon as it is yielded. */
export function eventStream(
  call: Call,
  frames: (control: StreamControl) => AsyncIterable<Frame> | Iterable<Frame>,
): Response {
  const disconnected = new AbortController();
  let due = call.clock.now();
  const control: StreamControl = {
    signal: disconnected.signal,
    async pause(ms) {
      due += ms;
      await call.clock.until(due, disconnected.signal);
      return !disconnected.signal.aborted;
    },
  };
  const encoder = new TextEncoder();
  let framesLeft = call.cutAfter ?? Infinity;
  let source: AsyncIterator<Frame> | Iterator<Frame>;
  const body = new ReadableStream<Uint8Array>({
    start() {
      const all = frames(control);
      source = Symbol.asyncIterator in all ? all[Symbol.asyncIterator]() : all[Symbol.iterator]();
    },
    async pull(controller) {
      if (framesLeft <= 0) {
        disconnected.abort();
        controller.error(new ConnectionLost());
        return;
      }
      const next = await source.next();
      if (disconnected.signal.aborted) return;
      if (next.done) controller.close();
      else controller.enqueue(encoder.encode(serialize(next.value)));
      framesLeft -= 1;
    },
    async cancel() {
      disconnected.abort();
      await source.return?.();
    },
  });
  return new Response(body, {
    headers: { 'content-type': 'text/event-stream; charset=utf-8', 'cache-control': 'no-cache' },
  });
}
