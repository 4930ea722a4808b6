/** What a request returns that was not sent, or not waited for, because its session has ended or there is none. */
export const SESSION_ENDED = { error: 'Authentication required', status: 401 };

/**
 * What one user does in this window, until he signs out or another user signs in. Renewing the token continues it, and so does
 * signing in again after the session was lost.
 */
export class UserSession {
  hasEnded = false;
  /** Undefined for guests, in view sessions, and until the stored session has been read. */
  userId: string | undefined;
  readonly #waiting = new Set<() => void>();
  readonly #ending = new AbortController();
  /** Aborts when the session ends. */
  readonly signal = this.#ending.signal;

  end(): void {
    this.hasEnded = true;
    for (const stop of this.#waiting) stop();
    this.#ending.abort();
  }

  /** The result of `work`, or `ended` as soon as the session ends. */
  until<Result, Ended>(work: Promise<Result>, ended: Ended): Promise<Result | Ended> {
    if (this.hasEnded) return Promise.resolve(ended);
    return new Promise((resolve, reject) => {
      const stop = () => resolve(ended);
      this.#waiting.add(stop);
      void work.then(resolve, reject).finally(() => this.#waiting.delete(stop));
    });
  }
}

let current = new UserSession();
export const currentSession = (): UserSession => current;

/** Waits, but not beyond the end of the session. For pauses between requests. */
export function pauseInSession(ms: number): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const pause = new Promise<void>((resolve) => (timer = setTimeout(resolve, ms)));
  return current.until(pause, undefined).finally(() => clearTimeout(timer));
}

/** Lets everything run that only waits for promises. */
const nextTask = (): Promise<void> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.addEventListener('message', () => {
      port1.close();
      resolve();
    });
    port1.start();
    port2.postMessage(null);
  });

/**
 * Ends the session before `work` removes it or stores another user's. Everything that waits for a response or between two
 * requests continues at once, and all that it still sends is refused. So no action outlives its user, however many steps it has.
 */
export async function betweenSessions<Result>(work: () => Promise<Result>): Promise<Result> {
  const next = new UserSession();
  const { userId } = current;
  current.end();
  await nextTask();
  try {
    return await work();
  } catch (error) {
    // The user stays signed in. Without the id, he would continue other users' unanswered requests.
    next.userId = userId;
    throw error;
  } finally {
    current = next;
  }
}

/** Ends the session of a window whose user has changed in another one. */
export const endSession = (): void => current.end();
