/** Listeners by key. Errors of one are logged and do not affect the others. */
export class Listeners<Value> {
  readonly #sets = new Map<string, Set<(value: Value) => void>>();

  constructor(private readonly errorText: string) {}

  add(key: string, listener: (value: Value) => void): () => void {
    const set = this.#sets.get(key) ?? new Set();
    this.#sets.set(key, set.add(listener));
    return () => {
      set.delete(listener);
      if (set.size === 0 && this.#sets.get(key) === set) this.#sets.delete(key);
    };
  }

  notify(key: string, value: Value): void {
    for (const listener of new Set(this.#sets.get(key))) {
      try {
        listener(value);
      } catch (error) {
        console.error(this.errorText, error);
      }
    }
  }
}
