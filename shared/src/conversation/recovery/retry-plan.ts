/** Waits before the attempts to get a stream back; the last one repeats. */
const DELAYS = [300, 3000, 6000, 12_000, 24_000, 30_000];
/** Refusals in a row after which the service is taken at its word. */
const MAX_REFUSALS = 6;
/** An unconfirmed message must not keep its sender waiting longer than this many attempts. */
const MAX_UNSENT_FAILURES = 3;

/** How often a chat's stream has failed without bringing anything, and the next attempt. */
export class RetryPlan {
  failures = 0;
  rejections = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  get isWaiting(): boolean {
    return this.#timer !== undefined;
  }

  /** False when there is no point in going on. */
  recordFailure(status: number, isUnsent: boolean): boolean {
    this.failures += 1;
    this.rejections = status >= 400 ? this.rejections + 1 : 0;
    return this.rejections < MAX_REFUSALS && !(isUnsent && this.failures >= MAX_UNSENT_FAILURES);
  }

  schedule(attempt: () => void): void {
    this.cancel();
    const delay = DELAYS[Math.min(this.failures, DELAYS.length) - 1] ?? DELAYS[0];
    this.#timer = setTimeout(() => {
      this.#timer = undefined;
      attempt();
    }, delay);
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}
