export const AUTH_WRITE_WAIT_MS = 2000;

/** Runs jobs one after another; one that fails does not hold up the next. */
export class WriteQueue {
  #authWriteInProgress = false;
  #authWriteChain: Promise<unknown> = Promise.resolve();

  run<Result>(job: () => Promise<Result>): Promise<Result> {
    const mine = this.#authWriteChain.then(async () => {
      this.#authWriteInProgress = true;
      try {
        return await job();
      } finally {
        this.#authWriteInProgress = false;
      }
    });
    this.#authWriteChain = mine.catch(() => undefined);
    return mine;
  }

  /** Waits for what stands in the queue now, if a job is running. */
  async settled(timeout = AUTH_WRITE_WAIT_MS): Promise<void> {
    if (!this.#authWriteInProgress) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const late = new Promise<never>((_, reject) => {
      timer = setTimeout(() => reject(new Error('Auth write wait timeout')), timeout);
    });
    try {
      await Promise.race([this.#authWriteChain, late]);
    } finally {
      clearTimeout(timer);
    }
  }
}
