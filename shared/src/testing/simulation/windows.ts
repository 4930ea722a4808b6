import { AsyncLocalStorage } from 'node:async_hooks';
import { vi } from 'vitest';
import { running as changesOfPage } from '@/core/http/once';

/** The window whose code is running. */
const running = new AsyncLocalStorage<SimulatedWindow>();
const NEVER = new Promise<never>(() => {});

let isAsleep = false;
/** The windows' timers that have become due while the device slept. */
const dueTimers = new Map<unknown, () => void>();
/** The device sleeps while the service goes on. When it wakes up, all timers that have become due run at once. */
export async function sleep(ms: number): Promise<void> {
  isAsleep = true;
  await vi.advanceTimersByTimeAsync(ms);
  isAsleep = false;
  // Each may clear others.
  for (const [timer, run] of dueTimers) {
    dueTimers.delete(timer);
    run();
  }
}

/** Wait for a lock. */
const waiting = new Set<() => void>();
function wakeWaiting(): void {
  for (const wake of waiting) wake();
  waiting.clear();
}

/**
 * One of several browser windows that share the device's storage. Its timers, requests and events do not reach the others, and
 * end with it, as when a page is closed or loaded again. Call `separateWindows` first.
 */
export class SimulatedWindow {
  isOpen = true;
  isOffline = false;
  #connections = new Set<(error?: Error) => void>();

  run = <Result>(work: () => Result): Result => running.run(this, work);

  /** Open responses end with an error, or deliver nothing more and never end. */
  loseConnections(error?: Error): void {
    for (const lose of this.#connections) lose(error);
    this.#connections.clear();
  }

  close(): void {
    this.run(() => window.dispatchEvent(new Event('pagehide')));
    this.isOpen = false;
    this.loseConnections();
    wakeWaiting();
  }

  /** Sends a request in the name of this window. */
  async fetch(send: () => Promise<Response>): Promise<Response> {
    if (this.isOffline) throw new TypeError('Failed to fetch');
    const response = await running.exit(send).catch((error: unknown) => {
      if (this.isOpen) throw error;
      return NEVER;
    });
    if (!this.isOpen) return NEVER;
    if (!response.headers.get('content-type')?.includes('event-stream')) return response;
    return new Response(this.#breakable(response.body as ReadableStream<Uint8Array>), response);
  }

  #breakable(body: ReadableStream<Uint8Array>): ReadableStream<Uint8Array> {
    const source = body.getReader();
    let isLost = false;
    return new ReadableStream({
      start: (controller) => {
        this.#connections.add((error) => {
          isLost = true;
          if (error) controller.error(error);
        });
      },
      async pull(controller) {
        const { done, value } = await running.exit(() => source.read());
        if (isLost) return NEVER;
        return done ? controller.close() : controller.enqueue(value);
      },
      cancel: () => source.cancel().catch(() => undefined),
    });
  }
}

/** The browser's locks, which it releases when a window closes. */
function createLocks(): Pick<LockManager, 'request'> {
  const holders: { name: string; isShared: boolean; window: SimulatedWindow | undefined }[] = [];
  async function request(name: string, ...more: unknown[]): Promise<unknown> {
    const work = more.at(-1) as () => unknown;
    const isShared = more.length > 1;
    const mustWait = () =>
      holders.some(
        (other) => other.name === name && other.window?.isOpen !== false && !(isShared && other.isShared),
      );
    while (mustWait()) await new Promise<void>((resolve) => waiting.add(resolve));
    const holder = { name, isShared, window: running.getStore() };
    holders.push(holder);
    try {
      return await work();
    } finally {
      holders.splice(holders.indexOf(holder), 1);
      wakeWaiting();
    }
  }
  return { request };
}

type Listener = Parameters<typeof window.addEventListener>;
type Work = (...values: unknown[]) => unknown;

/** Binds timers, listeners and requests to the window that creates them. Requires fake timers. Returns a function to stop. */
export function separateWindows(): () => void {
  const { fetch } = globalThis;
  const { addEventListener, removeEventListener } = window;
  const page = globalThis as unknown as Record<string, (work: Work, ...more: unknown[]) => unknown>;
  const timers = { setTimeout, setInterval, requestAnimationFrame };
  for (const [name, setTimer] of Object.entries(timers)) {
    const schedule = setTimer as (typeof page)[string];
    page[name] = (work, ...more) => {
      const own = running.getStore();
      if (!own) return schedule(work, ...more);
      const timer = schedule(
        (...values) => {
          const run = () => own.isOpen && own.run(() => work(...values));
          if (isAsleep) dueTimers.set(timer, run);
          else run();
        },
        ...more,
      );
      return timer;
    };
  }
  const clearers = { clearTimeout, clearInterval, cancelAnimationFrame };
  for (const [name, clear] of Object.entries(clearers))
    Reflect.set(globalThis, name, (timer: number) => {
      dueTimers.delete(timer);
      clear(timer);
    });
  /** One function may listen to several events. */
  const listeners = new Map<unknown, Map<string, Work>>();
  window.addEventListener = (...[name, listener, options]: Listener) => {
    const own = running.getStore();
    const listen = (event: Event) => {
      if (own && (!own.isOpen || (running.getStore() ?? own) !== own)) return;
      const handle = () =>
        typeof listener === 'function' ? listener.call(window, event) : listener.handleEvent(event);
      // Events that this causes reach only the same window.
      return own ? own.run(handle) : handle();
    };
    listeners.set(listener, new Map(listeners.get(listener)).set(name, listen as Work));
    addEventListener.call(window, name, listen, options);
  };
  window.removeEventListener = (...[name, listener, options]: Listener) =>
    removeEventListener.call(
      window,
      name,
      (listeners.get(listener)?.get(name) as EventListener) ?? listener,
      options,
    );
  Object.defineProperty(navigator, 'locks', { value: createLocks(), configurable: true });
  globalThis.fetch = (input, init) => {
    const send = () => fetch(input, init);
    return running.getStore()?.fetch(send) ?? send();
  };
  return () => {
    Reflect.deleteProperty(navigator, 'locks');
    waiting.clear();
    dueTimers.clear();
    Object.assign(globalThis, { fetch, ...timers, ...clearers });
    Object.assign(window, { addEventListener, removeEventListener });
  };
}

/** The whole client on a device. Once it is restarted, the old one receives no responses and sends nothing more. */
export function simulateClient() {
  let client = new SimulatedWindow();
  const { fetch: send } = globalThis;
  // Also for requests of effects, which React runs outside `run`.
  globalThis.fetch = (...request) => client.fetch(() => send(...request));
  const mergeWindows = separateWindows();
  return {
    /** Does something that ends when the client is closed. */
    run: <Result>(work: () => Result): Result => client.run(work),
    restart<Result>(open: () => Result): Result {
      client.close();
      changesOfPage.clear();
      client = new SimulatedWindow();
      return client.run(open);
    },
    stop(): void {
      mergeWindows();
      globalThis.fetch = send;
    },
  };
}
