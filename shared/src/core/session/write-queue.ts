export const AUTH_WRITE_WAIT_MS = 2000;

/** Runs jobs in order. A failed job does not stop the next one. */
export class WriteQueue {
  #authWriteInProgress = false;
  #authWriteChain: Promise<unknown> = Promise.resolve();

  run<Result>(job: () => Promise<Result>): Promise<Result> {
    const result = this.#authWriteChain.then(async () => {
      this.#authWriteInProgress = true;
      try {
        return await job();
      } finally {
        this.#authWriteInProgress = false;
      }
    });
    this.#authWriteChain = result.catch(() => undefined);
    return result;
  }

  /** If a job is running, waits for the jobs that are in the queue now. Rejects after `timeout`. */
  async settled(timeout = AUTH_WRITE_WAIT_MS): Promise<void> {
    if (!this.#authWriteInProgress) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const timedOut = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('Auth write wait timeout')), timeout);
    });
    try {
      await Promise.race([this.#authWriteChain, timedOut]);
    } finally {
      clearTimeout(timer);
    }
  }
}
