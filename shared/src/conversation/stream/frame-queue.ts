import { Batcher } from '@/platform/batcher';
import { compareStreamEventIds } from '../messages/event-ids';
import type { Frame } from './frame';

/** Applied after this time at the latest, even if more frames keep arriving. */
const FLUSH_AFTER = 80;

/** Applies text frames that arrive shortly after each other in one update. */
export class FrameQueue extends Batcher<Frame> {
  constructor(apply: (frames: Frame[]) => void) {
    super((frames) => apply(inOrder(frames)), FLUSH_AFTER);
  }
}

/** Sorts frames that arrived out of order within one batch. */
const inOrder = (frames: Frame[]): Frame[] =>
  frames.every((frame) => frame.eventId)
    ? frames.toSorted((one, other) => compareStreamEventIds(one.eventId ?? '', other.eventId ?? ''))
    : frames;
