import { Gathering } from '@/platform/gather';
import { compareStreamEventIds } from '../messages/event-ids';
import type { Frame } from './frame';

/** A fast answer must not hold itself back. */
const FLUSH_AFTER = 80;

/** Pieces of text that arrive within a moment cost one change of the list. */
export class FrameQueue extends Gathering<Frame> {
  constructor(apply: (frames: Frame[]) => void) {
    super((frames) => apply(inOrder(frames)), FLUSH_AFTER);
  }
}

/** Pieces that overtook each other on the way are put right as far as they waited together. */
const inOrder = (frames: Frame[]): Frame[] =>
  frames.every((frame) => frame.eventId)
    ? frames.toSorted((one, other) => compareStreamEventIds(one.eventId ?? '', other.eventId ?? ''))
    : frames;
