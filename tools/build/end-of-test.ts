import { setImmediate } from 'node:timers/promises';
import { vi } from 'vitest';

type Timer = ReturnType<typeof setTimeout>;
const { setTimeout, setInterval, clearTimeout, clearInterval } = globalThis;
/** The running timers with a delay, and what they will do. Intervals have nothing to finish. */
const timers = new Map<Timer, (() => void) | undefined>();

function stopTimer(timer: Timer): void {
  timers.delete(timer);
  clearTimeout(timer);
}

/** Records all timers from now on. Returns a function that stops them and the recording. */
export function recordTimers(): () => void {
  const start = new Proxy(setTimeout, {
    apply(_, __, [callback, delay, ...values]: Parameters<typeof setTimeout>) {
      if (!delay) return setTimeout(callback, delay, ...values);
      const finish = () => {
        timers.delete(timer);
        callback(...values);
      };
      const timer = setTimeout(finish, delay);
      timers.set(timer, finish);
      return timer;
    },
  });
  const repeat = new Proxy(setInterval, {
    apply(_, __, values: Parameters<typeof setInterval>) {
      const timer = setInterval(...values);
      timers.set(timer, undefined);
      return timer;
    },
  });
  Object.assign(globalThis, {
    setTimeout: start,
    setInterval: repeat,
    clearTimeout: stopTimer,
    clearInterval: stopTimer,
  });
  return () => {
    stopTimers();
    Object.assign(globalThis, { setTimeout, setInterval, clearTimeout, clearInterval });
  };
}

function stopTimers(): (() => void)[] {
  const all = [...timers];
  timers.clear();
  return all.flatMap(([timer, finish]) => {
    clearTimeout(timer);
    return finish ?? [];
  });
}
function finishTimers(): void {
  for (const finish of stopTimers()) finish();
}

/** Also waits for timers without a delay. */
async function settle(): Promise<void> {
  await vi.dynamicImportSettled();
  await setImmediate();
}

/** What starts new timers more often than this goes on for ever. */
const MAX_ROUNDS = 10;

/**
 * Ends what a test has left running, so that it does not reach the service or the page of the next one. As after signing out,
 * requests are refused and not repeated. Timers finish at once instead of being dropped: some release what later tests need.
 */
export async function endTest(): Promise<void> {
  // Imported here, as the test may have reset the modules.
  const { betweenSessions } = await import('@/core/session/current-session');
  const { Toast } = await import('@/platform/toast/toast-store');
  await betweenSessions(async () => {
    await settle();
    for (let round = 0; timers.size && round < MAX_ROUNDS; round++) {
      finishTimers();
      await settle();
    }
  });
  stopTimers();
  Toast.hide();
  finishTimers();
}
