/**
 * The companies whose wide row does not fit: one is enough, and all rows take the narrow arrangement. Rows come and go as
 * the list scrolls, so what one has said holds until another page or width is shown, or the list no longer holds the company.
 */
export class NarrowRows {
  /** By id, whether the row that said so is still drawn. */
  readonly #drawn = new Map<number, boolean>();
  readonly #tell: (isNarrow: boolean) => void;

  constructor(tell: (isNarrow: boolean) => void) {
    this.#tell = tell;
  }

  /** A drawn row speaks. What an earlier row of the company said stays until this one has agreed. */
  readonly report = (id: number, needsNarrow: boolean): void => {
    if (needsNarrow) this.#drawn.set(id, true);
    else if (this.#drawn.get(id)) this.#drawn.delete(id);
    this.#tell(this.#drawn.size > 0);
  };

  /** Its row has left the screen. */
  leave(id: number): void {
    if (this.#drawn.has(id)) this.#drawn.set(id, false);
  }

  /** For another width or page: the rows on it measure themselves, those of before no longer count. */
  forgetAway(): void {
    this.#forget((_, isDrawn) => !isDrawn);
  }

  keepOnly(companies: readonly { id: number }[]): void {
    if (!this.#drawn.size) return;
    const ids = new Set(companies.map(({ id }) => id));
    this.#forget((id) => !ids.has(id));
  }

  #forget(isGone: (id: number, isDrawn: boolean) => boolean): void {
    const gone = [...this.#drawn].filter(([id, isDrawn]) => isGone(id, isDrawn));
    for (const [id] of gone) this.#drawn.delete(id);
    if (gone.length) this.#tell(this.#drawn.size > 0);
  }
}
