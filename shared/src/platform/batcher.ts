/**
 * Collects items and passes them on together, at the latest `maxDelayMs` after the first one.
 */
export class Batcher<Item> {
  #items: Item[] = [];
  #startedAt = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly onFlush: (items: Item[]) => void,
    private readonly maxDelayMs: number,
  ) {}

  add(item: Item): void {
    this.#items.push(item);
    if (this.#items.length === 1) {
      this.#startedAt = Date.now();
      this.#timer = setTimeout(() => this.flush(), this.maxDelayMs);
    } else if (Date.now() - this.#startedAt >= this.maxDelayMs) {
      // Browsers delay timers in hidden windows.
      this.flush();
    }
  }

  flush(): void {
    clearTimeout(this.#timer);
    const items = this.#items;
    this.#items = [];
    if (items.length) this.onFlush(items);
  }
}
