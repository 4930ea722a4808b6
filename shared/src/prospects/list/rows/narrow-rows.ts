/** Rows are rendered in steps: a row that does not fit can follow several that do. */
const ALL_MEASURED_MS = 500;

/**
 * Tracks rows that do not fit in the wide layout; one such row switches all rows to the narrow layout. Rows are
 * mounted and unmounted while scrolling, so a report stays valid until page or width change or the company leaves the
 * list.
 */
export class NarrowRows {
  /** The companies whose rows do not fit, and whether these are still mounted. */
  readonly #tooWide = new Map<number, boolean>();
  readonly #onChange: (isNarrow: boolean) => void;
  /** Until then, rows that fit do not change the layout with which the list has opened. */
  #isDecided = false;
  #decision: ReturnType<typeof setTimeout> | undefined;

  constructor(onChange: (isNarrow: boolean) => void) {
    this.#onChange = onChange;
  }

  /** Reports a mounted row. */
  readonly report = (id: number, needsNarrow: boolean): void => {
    if (needsNarrow) this.#tooWide.set(id, true);
    else this.#tooWide.delete(id);
    if (needsNarrow || this.#isDecided) this.#decide();
    else this.#decision ??= setTimeout(() => this.#decide(), ALL_MEASURED_MS);
  };

  markUnmounted(id: number): void {
    if (this.#tooWide.has(id)) this.#tooWide.set(id, false);
  }

  /** Drops the reports of unmounted rows after width or page changed; the mounted ones are measured again. */
  forgetUnmounted(): void {
    this.#forget((_, isMounted) => !isMounted);
  }

  keepOnly(companies: readonly { id: number }[]): void {
    if (!this.#tooWide.size) return;
    const ids = new Set(companies.map(({ id }) => id));
    this.#forget((id) => !ids.has(id));
  }

  #decide(): void {
    clearTimeout(this.#decision);
    this.#isDecided = true;
    this.#onChange(this.#tooWide.size > 0);
  }

  #forget(predicate: (id: number, isMounted: boolean) => boolean): void {
    const removed = [...this.#tooWide].filter(([id, isMounted]) => predicate(id, isMounted));
    for (const [id] of removed) this.#tooWide.delete(id);
    if (removed.length) this.#onChange(this.#tooWide.size > 0);
  }
}
