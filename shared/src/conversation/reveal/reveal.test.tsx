import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { getNextRevealCharCount } from './reveal-step';
import { useRevealedAnswer, useSmoothStreamingText } from './use-smooth-streaming-text';

beforeEach(() => void vi.useFakeTimers());

test.each([
  [0, {}, 0],
  [1, {}, 1],
  [21, {}, 1],
  [22, {}, 2],
  [129, {}, 5],
  [200, {}, 7],
  [5000, {}, 7],
  [500, { minCharsPerSecond: 100, maxCharsPerSecond: 50 }, 5],
  [500, { frameMs: -1, maxCharsPerSecond: Number.NaN }, 7],
])('%i hidden characters with %j: %i per step', (waiting, options, count) => {
  expect(getNextRevealCharCount('😀'.repeat(waiting), options)).toBe(count);
});

const base = { enabled: true, isStreaming: true, messageId: 1 };
const STEP_MS = 50;
const step = () => act(() => void vi.advanceTimersByTime(STEP_MS));

test('reveals appended text step by step, and shows replaced, finished or other text at once', () => {
  const { result, rerender } = renderHook(useSmoothStreamingText, {
    initialProps: { ...base, targetContent: '找到' },
  });
  expect(result.current.displayContent).toBe('找到');
  rerender({ ...base, targetContent: '找到三家厂' });
  const shown = [0, 1, 2].map(() => {
    step();
    return result.current.displayContent;
  });
  expect(shown).toEqual(['找到三', '找到三家', '找到三家厂']);
  expect(result.current.isRevealing).toBe(false);

  for (const change of [
    { targetContent: '没有找到' },
    { targetContent: '没有找到，请换一个条件', isStreaming: false },
    { targetContent: '没有找到，请换一个条件再试一次', messageId: 2 },
  ]) {
    rerender({ ...base, ...change });
    expect(result.current.displayContent).toBe(change.targetContent);
  }
});

test('shows text within a second, however fast it arrives', () => {
  const { result, rerender } = renderHook(useRevealedAnswer, {
    initialProps: { ...base, targetContent: '' },
  });
  const receivedLengths: number[] = [];
  let target = '';
  for (let steps = 0; steps < 200; steps++) {
    // Two bursts, a steady stretch of 600 characters a second, and a long pause.
    if (steps === 0 || steps === 60) target += '字'.repeat(1000);
    if (steps > 90 && steps < 150) target += '字'.repeat(30);
    rerender({ ...base, targetContent: target });
    step();
    receivedLengths.push(target.length);
    const lengthASecondAgo = receivedLengths.at(-1000 / STEP_MS) ?? 0;
    expect(result.current.displayContent.length).toBeGreaterThanOrEqual(lengthASecondAgo);
  }
});
