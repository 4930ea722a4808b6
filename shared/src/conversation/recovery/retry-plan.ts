/** Delays before the attempts to restore a stream; the last one is repeated. */
const DELAYS = [300, 3000, 6000, 12_000, 24_000, 30_000];
/** After this many consecutive error responses, no further attempt is made. */
const MAX_REJECTIONS = 6;
/** The maximum number of attempts for an unconfirmed message, so that the user does not wait too long. */
const MAX_UNSENT_FAILURES = 3;

/** Counts a chat's failed stream attempts and schedules the next one. */
export class RetryPlan {
  #failures = 0;
  #rejections = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  get isWaiting(): boolean {
    return this.#timer !== undefined;
  }

  /** Schedules another attempt after a failed one. Returns false if it would be pointless. */
  schedule(attempt: () => void, status: number, isUnsent: boolean): boolean {
    this.cancel();
    this.#failures += 1;
    this.#rejections = status >= 400 ? this.#rejections + 1 : 0;
    if (this.#rejections >= MAX_REJECTIONS || (isUnsent && this.#failures >= MAX_UNSENT_FAILURES))
      return false;
    const delay = DELAYS[Math.min(this.#failures, DELAYS.length) - 1];
    this.#timer = setTimeout(() => {
      this.#timer = undefined;
      attempt();
    }, delay);
    return true;
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}
