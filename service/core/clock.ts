/** Time as the service sees it. Everything that "takes a while" is computed from it; there are no timers to wait for. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  advance(ms: number): void;
  /** Resolves when `ms` have passed, or at once when the signal aborts. Streams pace their frames with it. */
  wait(ms: number, signal?: AbortSignal): Promise<void>;
}

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const tick = () => new Promise<void>((resolve) => setTimeout(resolve));

/** The machine's time, which a developer can push forward. */
export function realClock(ahead = 0): Clock & { readonly ahead: number } {
  let offset = ahead;
  const wakeUps = new Set<() => void>();
  return {
    get ahead() {
      return offset;
    },
    now: () => Date.now() + offset,
    advance(ms) {
      offset += ms;
      for (const wake of wakeUps) wake();
    },
    async wait(ms, signal) {
      const until = Date.now() + offset + ms;
      while (!signal?.aborted && Date.now() + offset < until) {
        // Woken by the time, by `advance` or by the reader that went away.
        await new Promise<void>((resolve) => {
          const wake = () => {
            clearTimeout(timer);
            wakeUps.delete(wake);
            signal?.removeEventListener('abort', wake);
            resolve();
          };
          const timer = setTimeout(wake, until - Date.now() - offset);
          wakeUps.add(wake);
          signal?.addEventListener('abort', wake, { once: true });
        });
      }
    },
  };
}

/**
 * Time that stands still until a test advances it. Waits pass at once, so that a streamed answer arrives whole;
 * with `hold` they last until `advance` has covered them, which shows a stream in its middle.
 */
export function frozenClock({ at = Date.now(), hold = false } = {}): Clock {
  let now = at;
  const held = new Set<() => void>();
  return {
    now: () => now,
    advance(ms) {
      now += ms;
      for (const check of held) check();
    },
    wait(ms, signal) {
      if (!hold) return tick();
      const until = now + ms;
      return new Promise((resolve) => {
        const check = () => {
          if (now < until && !signal?.aborted) return;
          held.delete(check);
          resolve();
        };
        held.add(check);
        signal?.addEventListener('abort', check, { once: true });
        check();
      });
    },
  };
}
