/** Time as the service sees it. Everything that "takes a while" is computed from it; there are no timers to wait for. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  advance(ms: number): void;
  /** Resolves at this time, or as soon as the signal aborts. Streams pace their frames with it. */
  until(time: number, signal?: AbortSignal): Promise<void>;
}

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** When the month of this time began where the users are, or one that many months later. */
export function monthStart(time: number, later = 0): number {
  const now = new Date(time + 8 * HOUR);
  return Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + later) - 8 * HOUR;
}

const tick = () => new Promise<void>((resolve) => setTimeout(resolve));

/** Sleepers that look at the time again whenever it jumps. */
function createAlarm(now: () => number, timed: boolean) {
  const sleepers = new Set<() => void>();
  return {
    ring: () => sleepers.forEach((look) => look()),
    sleep: (until: number, signal?: AbortSignal) =>
      new Promise<void>((resolve) => {
        let timer: ReturnType<typeof setTimeout> | undefined;
        const look = () => {
          clearTimeout(timer);
          if (now() < until && !signal?.aborted) {
            if (timed) timer = setTimeout(look, until - now());
            return;
          }
          sleepers.delete(look);
          signal?.removeEventListener('abort', look);
          resolve();
        };
        sleepers.add(look);
        signal?.addEventListener('abort', look);
        look();
      }),
  };
}

export interface RealClock extends Clock {
  /** How far it has been pushed ahead of the machine's time. */
  readonly ahead: number;
}

/** The machine's time, which a developer can push forward. */
export function realClock(start = 0): RealClock {
  let ahead = start;
  const now = () => Date.now() + ahead;
  const alarm = createAlarm(now, true);
  return {
    get ahead() {
      return ahead;
    },
    now,
    until: alarm.sleep,
    advance(ms) {
      ahead += ms;
      alarm.ring();
    },
  };
}

/**
 * Time that stands still until a test advances it. Waits pass at once, so that a streamed answer arrives whole;
 * with `hold` they last until `advance` has covered them, which shows a stream in its middle.
 */
export function frozenClock({ at = Date.now(), hold = false } = {}): Clock {
  let time = at;
  const alarm = createAlarm(() => time, false);
  return {
    now: () => time,
    until: hold ? alarm.sleep : tick,
    advance(ms) {
      time += ms;
      alarm.ring();
    },
  };
}
