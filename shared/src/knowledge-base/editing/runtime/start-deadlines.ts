import type { SendTicket } from '../request/send-ticket';

/** The turn of a sent request must start within this time. */
const START_MS = 30_000;
const MAX_EXTENSIONS = 3;

interface Deadline {
  timer: ReturnType<typeof setTimeout>;
  extensions: number;
  hasPassed: boolean;
}

/** Limits the time for which sent requests wait for their turn. */
export function createStartDeadlines(onPassed: () => void) {
  const deadlines = new Map<string, Deadline>();

  function set(id: string, ms = START_MS, extensions = 0): void {
    clearTimeout(deadlines.get(id)?.timer);
    const onTimeout = () => {
      deadline.hasPassed = true;
      onPassed();
    };
    const deadline: Deadline = { timer: setTimeout(onTimeout, ms), extensions, hasPassed: false };
    deadlines.set(id, deadline);
  }

  return {
    hasPassed: (id: string): boolean => deadlines.get(id)?.hasPassed === true,
    /** Sets the deadline of a request that has none yet. */
    begin({ id, time }: SendTicket): void {
      // The device's clock may have changed since.
      const remaining = Math.min(START_MS, Math.max(0, time + START_MS - Date.now()));
      if (!deadlines.has(id)) set(id, remaining);
    },
    restart: (id: string): void => set(id),
    /** Gives a request more time; false if it has had enough. */
    extend(id: string): boolean {
      const extensions = (deadlines.get(id)?.extensions ?? 0) + 1;
      if (extensions > MAX_EXTENSIONS) return false;
      set(id, START_MS, extensions);
      return true;
    },
    clear(id: string): void {
      clearTimeout(deadlines.get(id)?.timer);
      deadlines.delete(id);
    },
  };
}
