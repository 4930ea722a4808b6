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
const step = () => act(() => void vi.advanceTimersByTime(50));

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
  const history: number[] = [];
  let target = '';
  for (let now = 0; now < 200; now++) {
    // Two bursts, a steady stretch of 600 characters a second, and a long pause.
    if (now === 0 || now === 60) target += '字'.repeat(1000);
    if (now > 90 && now < 150) target += '字'.repeat(30);
    rerender({ ...base, targetContent: target });
    step();
    history.push(target.length);
    const aSecondAgo = history[now - 19] ?? 0;
    expect(result.current.displayContent.length).toBeGreaterThanOrEqual(aSecondAgo);
  }
});
