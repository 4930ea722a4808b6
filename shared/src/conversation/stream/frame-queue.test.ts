import { beforeEach, expect, test, vi } from 'vitest';
import type { Frame } from './frame';
import { FrameQueue } from './frame-queue';

beforeEach(() => void vi.useFakeTimers());

const piece = (v: number, eventId?: string) => ({ type: 'f', v, eventId }) as Frame;
function queue() {
  const flushed: unknown[][] = [];
  return { flushed, waiting: new FrameQueue((frames) => flushed.push(frames.map(({ v }) => v))) };
}

test('applies continuous frames within 200 ms, in batches', () => {
  const { flushed, waiting } = queue();
  for (let at = 0; at < 50; at++) {
    waiting.add(piece(at));
    vi.advanceTimersByTime(20);
    const missing = at + 1 - flushed.flat().length;
    expect(missing * 20).toBeLessThanOrEqual(200);
  }
  expect(flushed.length).toBeLessThanOrEqual(15);
});

test('applies frames in time although a hidden window delays timers', () => {
  const { flushed, waiting } = queue();
  for (let at = 0; at < 3; at++) {
    waiting.add(piece(at));
    vi.setSystemTime(Date.now() + 100);
  }
  expect(flushed).toEqual([[0, 1]]);
});

test('sorts frames that arrived out of order', () => {
  const { flushed, waiting } = queue();
  ['1-9', '1-11', '1-10'].forEach((id) => waiting.add(piece(Number(id.slice(2)), id)));
  waiting.flush();
  expect(flushed).toEqual([[9, 10, 11]]);
});
