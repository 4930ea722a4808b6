import { afterEach, beforeEach, vi } from 'vitest';
// Imported statically, because dynamic imports do not resolve under fake timers.
import '../notices/completion-notice';
import '../stream/connection-module';
import { pause } from '@/platform/pause';
import type { ChatMessage } from '../types';

type Frame = Record<string, unknown>;
const NOTHING_RUNS = 'data: {"done":true,"reason":"no_active_stream","stream_active":false}\n\n';
const CHAT = /\/chats\/(\d+)\/([a-z-]+)/;

/** A fault of one connection. */
export interface Fault {
  /** The number of frames before the connection breaks. */
  cutAfter?: number;
  /** The connection ends without an error and without a closing frame. */
  endsSilently?: boolean;
  /** The last frame before the connection ends. */
  closingFrame?: Frame;
  /** Sends every frame twice. */
  repeat?: boolean;
  /** Continues with the last frame that the client has received, not after it. */
  overlaps?: boolean;
  /** Swaps this frame with the next one. */
  swapAt?: number;
  /** Responds with this status and body instead. */
  status?: number;
  body?: Frame;
}

/**
 * Simulates one chat of the service. The answer advances by one frame per `frameInterval`, whether or not a
 * client is connected, and everything sent is stored.
 */
export class FakeService {
  /** The messages before the current answer. */
  stored: ChatMessage[] = [];
  /** The frames of the current or next answer. */
  script: Frame[] = [];
  /** The faults of the next connections, in this order. */
  faults: Fault[] = [];
  requests: { route: string; query: URLSearchParams; body: Frame }[] = [];
  isOffline = false;
  /** Responds with 503 to everything, as during a deployment. */
  isDown = false;
  /** Open streams deliver nothing more and never end. */
  isStalled = false;
  /** The delay of a message on its way to the service, in milliseconds. */
  questionDelay = 0;
  /** The delay of the start of an answer, in milliseconds. */
  answerDelay = 0;
  /** The delay of a stop request, in milliseconds. */
  stopDelay = 0;
  /** Number of the current answer: the first part of its event ids. */
  turn = 16;
  /** The time between two frames, in milliseconds. */
  frameInterval = 20;
  /** When the current answer began; NaN if there is none. */
  startedAt = Number.NaN;
  pageSize = 100;
  /** What the next reads after a turn return of its answer, which is stored with a delay. */
  lateCopies: ('missing' | 'half')[] = [];
  /** Whether the status contains a snapshot of the answer. */
  offersSnapshot = true;
  readonly #apply: (messages: ChatMessage[], frames: Frame[]) => ChatMessage[];

  /** @param apply adds to messages what frames contain */
  constructor(apply: (messages: ChatMessage[], frames: Frame[]) => ChatMessage[]) {
    this.#apply = apply;
  }

  get sentFrames(): number {
    if (Number.isNaN(this.startedAt)) return 0;
    return Math.min(this.script.length, Math.floor((Date.now() - this.startedAt) / this.frameInterval) + 1);
  }
  get isActive(): boolean {
    return !Number.isNaN(this.startedAt) && this.sentFrames < this.script.length;
  }
  get messages(): ChatMessage[] {
    return this.#apply(this.stored, this.script.slice(0, this.sentFrames));
  }
  count = (route: string): number => this.requests.filter((call) => call.route === route).length;

  /** The messages that the client has sent, without attempts to resume. */
  get sent(): unknown[] {
    const sends = this.requests.filter(
      ({ route, query }) => route === 'POST messages' && query.get('check') === 'false',
    );
    return sends.map(({ body }) => body['message']);
  }

  /** Stores the finished answer, so that `script` can be replaced with the next one. */
  storeAnswer(): void {
    this.stored = this.messages;
    this.startedAt = Number.NaN;
  }

  begin(): void {
    this.stored = this.messages;
    this.turn += 1;
    this.startedAt = Date.now();
  }

  fetch = async (input: RequestInfo | URL, init: RequestInit = {}): Promise<Response> => {
    const url = new URL(input instanceof Request ? input.url : String(input));
    const name = CHAT.exec(url.pathname)?.[2] ?? url.pathname;
    const body = init.body ? (JSON.parse(init.body as string) as Frame) : {};
    const route = `${init.method ?? 'GET'} ${name}`;
    this.requests.push({ route, query: url.searchParams, body });
    if (this.isOffline) throw new TypeError('Failed to fetch');
    if (this.isDown) return Response.json({ error: 'down' }, { status: 503 });
    if (route === 'POST messages') {
      if (this.questionDelay) await pause(this.questionDelay);
      const response = this.#stream(url, init.signal);
      if (this.answerDelay) await pause(this.answerDelay);
      return response;
    }
    if (route === 'POST stop') {
      if (this.stopDelay) await pause(this.stopDelay);
      return Response.json({ data: { stopped: this.#stop() } });
    }
    if (route === 'GET messages') return Response.json(this.#page(url.searchParams.get('last_message_id')));
    if (route === 'GET stream-status') return Response.json({ data: this.#status() });
    return Response.json({ data: {} });
  };

  #stop(): boolean {
    const { isActive, sentFrames } = this;
    if (isActive) this.script = [...this.script.slice(0, sentFrames), { done: true }];
    return isActive;
  }

  #page(after: string | null): Frame {
    const messages = this.#storedMessages();
    const from = messages.findIndex(({ id }) => String(id) === after) + 1;
    const data = messages.slice(from, from + this.pageSize);
    const has_more = from + data.length < messages.length;
    return { data, has_more, last_message_id: data.at(-1)?.id ?? null };
  }

  /** The messages as they are stored now. */
  #storedMessages(): ChatMessage[] {
    const { messages } = this;
    const late = this.isActive ? undefined : this.lateCopies.shift();
    const answer = messages.at(-1);
    if (!late || !answer) return messages;
    const half = { ...answer, message: answer.message.slice(0, answer.message.length / 2) };
    return [...messages.slice(0, -1), ...(late === 'half' ? [half] : [])];
  }

  /** The snapshot is a few frames behind the stream. */
  #status(): Frame {
    if (!this.isActive) return { active: false };
    const written = Math.max(0, this.sentFrames - 3);
    const answer = this.#apply(this.stored, this.script.slice(0, written)).findLast(
      ({ type }) => type === 'SYSTEM',
    );
    const snapshot = {
      ...answer,
      assistant_message_id: answer?.id,
      last_event_id: `${this.turn}-${written}`,
    };
    return {
      active: true,
      active_message_id: this.messages.findLast(({ type }) => type === 'SYSTEM')?.id ?? null,
      last_event_id: `${this.turn}-${this.sentFrames}`,
      partial_snapshot: this.offersSnapshot && answer ? snapshot : null,
    };
  }

  #stream(url: URL, signal: AbortSignal | null | undefined): Response {
    const fault = this.faults.shift() ?? {};
    if (fault.status) return Response.json(fault.body ?? {}, { status: fault.status });
    const isResume = url.searchParams.get('check') === 'true';
    if (!isResume) this.begin();
    const after = url.searchParams.get('lastEventId')?.split('-').map(Number) ?? [0, 0];
    const received = after[0] === this.turn ? (after[1] ?? 0) : 0;
    const from = fault.overlaps ? Math.max(0, received - 1) : received;
    const endOfAnswer = this.#encode({ close: true }, this.script.length);
    const isOver = isResume && !this.isActive;
    /** Indexes of the frames to send. If no answer is running, the only frame says so. */
    const queue = isOver ? [0] : [...this.script.keys()].slice(from);
    if (fault.swapAt !== undefined && queue[fault.swapAt + 1]) {
      queue.splice(fault.swapAt, 2, ...queue.slice(fault.swapAt, fault.swapAt + 2).toReversed());
    }
    let sent = 0;
    const encoder = new TextEncoder();
    const body = new ReadableStream<Uint8Array>({
      pull: async (controller) => {
        if (signal?.aborted) return controller.close();
        if (fault.cutAfter !== undefined && sent >= fault.cutAfter) {
          if (fault.closingFrame)
            controller.enqueue(encoder.encode(`data: ${JSON.stringify(fault.closingFrame)}\n\n`));
          return fault.endsSilently || fault.closingFrame
            ? controller.close()
            : controller.error(new TypeError('network error'));
        }
        const next = queue.shift();
        if (next === undefined) {
          controller.enqueue(encoder.encode(endOfAnswer));
          return controller.close();
        }
        const due = this.startedAt + next * this.frameInterval - Date.now();
        if (due > 0) await pause(due);
        if (this.isStalled) return new Promise(() => {});
        if (this.isOffline) return controller.error(new TypeError('network error'));
        sent += 1;
        // The answer may have been stopped meanwhile.
        const text = isOver ? NOTHING_RUNS : this.#encode(this.script[next] ?? { close: true }, next);
        return controller.enqueue(encoder.encode(fault.repeat ? text + text : text));
      },
    });
    return new Response(body, { headers: { 'content-type': 'text/event-stream' } });
  }

  #encode = (frame: Frame, index: number): string =>
    `id: ${this.turn}-${index + 1}\ndata: ${JSON.stringify(frame)}\n\n`;
}

/** Replaces `fetch` and the timers. Call it at the top of a test file. */
export function installFakeService(create: () => FakeService): { service: FakeService } {
  // Filled before each test, so that the caller can access the current service.
  const current = {} as { service: FakeService };
  const realFetch = globalThis.fetch;
  beforeEach(() => {
    vi.useFakeTimers({
      toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'],
    });
    current.service = create();
    const inAnHour = new Date(Date.now() + 3_600_000).toISOString();
    const entries = { access_token: 'token', refresh_token: 'more', user_id: 'u1', expires_at: inAnHour };
    for (const [name, value] of Object.entries(entries)) localStorage.setItem(`sw.auth.${name}`, value);
    globalThis.fetch = current.service.fetch;
  });
  afterEach(() => {
    vi.useRealTimers();
    globalThis.fetch = realFetch;
  });
  return current;
}
