import type { SendTicket } from '../request/send-ticket';
import type { EditRole } from '../roles';

/** The turn of a sent request must start within this time. */
const START_MS = 30_000;
const MAX_EXTENSIONS = 3;

interface Deadline {
  timer: ReturnType<typeof setTimeout>;
  extensions: number;
  hasPassed: boolean;
}

/** Limits the time for which sent requests wait for their turn. */
export function createStartDeadlines(onPassed: (role: EditRole) => void) {
  const deadlines = new Map<string, Deadline>();

  function set(role: EditRole, id: string, ms = START_MS, extensions = 0): void {
    clearTimeout(deadlines.get(id)?.timer);
    const onTimeout = () => {
      deadline.hasPassed = true;
      onPassed(role);
    };
    const deadline: Deadline = { timer: setTimeout(onTimeout, ms), extensions, hasPassed: false };
    deadlines.set(id, deadline);
  }

  return {
    hasPassed: (id: string): boolean => deadlines.get(id)?.hasPassed === true,
    /** Sets the deadline of a request that has none yet. */
    begin(role: EditRole, { id, time }: SendTicket): void {
      // The device's clock may have changed since.
      const remaining = Math.min(START_MS, Math.max(0, time + START_MS - Date.now()));
      if (!deadlines.has(id)) set(role, id, remaining);
    },
    restart: (role: EditRole, { id }: SendTicket): void => set(role, id),
    /** Gives a request more time; false if it has had enough. */
    extend(role: EditRole, { id, after }: SendTicket): boolean {
      const extensions = (deadlines.get(id)?.extensions ?? 0) + 1;
      if (extensions > MAX_EXTENSIONS) return false;
      console.warn('[kb-edit] 心跳正常但还没有回合事件，续等', role, after, extensions);
      set(role, id, START_MS, extensions);
      return true;
    },
    clear(id: string): void {
      clearTimeout(deadlines.get(id)?.timer);
      deadlines.delete(id);
    },
  };
}
