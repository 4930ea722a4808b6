/**
 * Takes what arrives piece by piece and hands it on together: `withinMs` after the first piece that waits, whatever follows, or at
 * once when asked to.
 */
export class Gathering<Piece> {
  #waiting: Piece[] = [];
  #since = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly handOn: (pieces: Piece[]) => void,
    private readonly withinMs: number,
  ) {}

  add(piece: Piece): void {
    this.#waiting.push(piece);
    if (this.#waiting.length === 1) {
      this.#since = Date.now();
      this.#timer = setTimeout(() => this.flush(), this.withinMs);
    } else if (Date.now() - this.#since >= this.withinMs) {
      // Timers of a hidden window come late; pieces do not.
      this.flush();
    }
  }

  flush(): void {
    clearTimeout(this.#timer);
    const pieces = this.#waiting;
    this.#waiting = [];
    if (pieces.length) this.handOn(pieces);
  }
}
