import { beforeEach, expect, test, vi } from 'vitest';
import { reportOnboardingComposerHeight, waitForComposerHeightStable } from './composer-height';

beforeEach(() => void vi.useFakeTimers());

test.each([
  ['no change is expected', undefined, {}, 120],
  ['it is still growing', undefined, { 100: 80 }, 220],
  ['the expected change does not happen', 60, {}, 450],
  ['the expected change happens', 60, { 50: 60, 200: 90 }, 320],
  ['it has already changed', 40, {}, 120],
])("the composer's height counts as stable when %s", async (_, expectChangeFrom, reports, after) => {
  reportOnboardingComposerHeight(60.2);
  let isOver = false;
  const wait = async () => {
    await waitForComposerHeightStable(expectChangeFrom ? { expectChangeFrom } : {});
    isOver = true;
  };
  void wait();
  for (const [index, height] of Object.entries(reports))
    setTimeout(() => reportOnboardingComposerHeight(height), Number(index));
  await vi.advanceTimersByTimeAsync(after - 1);
  expect(isOver).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(isOver).toBe(true);
});
