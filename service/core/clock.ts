/** The service's time. Everything that takes a while is computed from it; there are no background timers. */
export interface Clock {
  /** Milliseconds since the epoch. */
  now(): number;
  advance(ms: number): void;
  /** Resolves at this time, or as soon as the signal aborts. Streams pace their frames with it. */
  until(time: number, signal?: AbortSignal): Promise<void>;
  /** Like `until`, but always waits, also for a frozen clock that `advance` has to move. */
  reach(time: number, signal?: AbortSignal): Promise<void>;
}

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

const UNITS: Record<string, number> = { m: MINUTE, h: HOUR, d: DAY };
/** Reads a length of time in a data file: "4m", "26h ago", "3d". */
export const readDuration = (text: string): number =>
  Number.parseFloat(text) * (UNITS[/[mhd]/.exec(text)?.[0] ?? ''] ?? 0);

/** The date in Beijing. */
export const dayOf = (time: number | string): string =>
  new Date(new Date(time).getTime() + 8 * HOUR).toISOString().slice(0, 10);

/** Start of the month in Beijing time; `later` adds months. */
export function monthStart(time: number, later = 0): number {
  const now = new Date(time + 8 * HOUR);
  return Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + later) - 8 * HOUR;
}

/** The same day and time of a later month in Beijing time. Shorter months end earlier. */
export function addMonths(time: number, months: number): number {
  const sinceStart = time - monthStart(time);
  const lastDay = monthStart(time, months + 1) - DAY;
  return Math.min(monthStart(time, months) + sinceStart, lastDay + (sinceStart % DAY));
}

const tick = () => new Promise<void>((resolve) => setTimeout(resolve));

/** Sleepers that check the time again whenever it jumps. */
function createAlarm(now: () => number, timed: boolean) {
  const sleepers = new Set<() => void>();
  return {
    wakeAll: () => sleepers.forEach((check) => check()),
    sleep: (until: number, signal?: AbortSignal) =>
      new Promise<void>((resolve) => {
        let timer: ReturnType<typeof setTimeout> | undefined;
        const check = () => {
          clearTimeout(timer);
          if (now() < until && !signal?.aborted) {
            if (timed) timer = setTimeout(check, until - now());
            return;
          }
          sleepers.delete(check);
          signal?.removeEventListener('abort', check);
          resolve();
        };
        sleepers.add(check);
        signal?.addEventListener('abort', check);
        check();
      }),
  };
}

export interface RealClock extends Clock {
  /** Milliseconds ahead of the machine's time. */
  readonly ahead: number;
}

/** The machine's time, which a developer can advance. */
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
    reach: alarm.sleep,
    advance(ms) {
      ahead += ms;
      alarm.wakeAll();
    },
  };
}

/**
 * Time that stands still until a test advances it. Waits resolve at once, so a streamed answer arrives whole;
 * with `hold` they last until `advance` covers them, so that a test can check a half-finished stream.
 */
export function frozenClock({ at = Date.now(), hold = false } = {}): Clock {
  let time = at;
  const alarm = createAlarm(() => time, false);
  return {
    now: () => time,
    until: hold ? alarm.sleep : tick,
    reach: alarm.sleep,
    advance(ms) {
      time += ms;
      alarm.wakeAll();
    },
  };
}
