import { compareStreamEventIds } from '../messages/event-ids';
import type { Frame } from './frame';

/** From the first waiting piece on, whatever follows: a fast answer must not hold itself back. */
const FLUSH_AFTER = 80;

/** Collects the pieces of text that arrive within a moment, so that they cost one change of the list. */
export class FrameQueue {
  #waiting: Frame[] = [];
  #since = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly apply: (frames: Frame[]) => void) {}

  add(frame: Frame): void {
    this.#waiting.push(frame);
    if (this.#waiting.length === 1) {
      this.#since = Date.now();
      this.#timer = setTimeout(() => this.flush(), FLUSH_AFTER);
    } else if (Date.now() - this.#since >= FLUSH_AFTER) {
      // Timers of a hidden window come late; frames do not.
      this.flush();
    }
  }

  flush(): void {
    clearTimeout(this.#timer);
    const frames = this.#waiting;
    this.#waiting = [];
    if (frames.length) this.apply(inOrder(frames));
  }
}

/** Pieces that overtook each other on the way are put right as far as they waited together. */
const inOrder = (frames: Frame[]): Frame[] =>
  frames.every((frame) => frame.eventId)
    ? frames.toSorted((one, other) => compareStreamEventIds(one.eventId ?? '', other.eventId ?? ''))
    : frames;
