import { TOUR_STEPS } from '@/conversation/tour';
import { getRuntime } from './runtime';

export function reportOnboardingComposerHeight(height: number): void {
  if (!(Number.isFinite(height) && height > 0)) return;
  const runtime = getRuntime();
  runtime.composerHeight = Math.round(height);
  for (const listener of runtime.composerHeightListeners) listener(runtime.composerHeight);
}

/**
 * Observes the height of the composer and of the prompts that move it. Both are reported as the composer's height:
 * `waitForComposerHeightStable` only waits until neither changes. Returns a function that stops it.
 */
export function observeComposerHeight(): () => void {
  const observer = new ResizeObserver((entries) => {
    for (const { target } of entries) reportOnboardingComposerHeight((target as HTMLElement).offsetHeight);
  });
  for (const element of document.querySelectorAll(`[data-tour=${TOUR_STEPS.box}], [data-quick-prompts]`))
    observer.observe(element);
  return () => observer.disconnect();
}

interface Wait {
  timeoutMs?: number;
  settleMs?: number;
  /** A change from this height is expected; the height counts as stable only after it. */
  expectChangeFrom?: number;
}

/** Waits until the composer's height is stable, at most `timeoutMs`. */
export function waitForComposerHeightStable(wait: Wait = {}): Promise<void> {
  const { timeoutMs = 450, settleMs = 120, expectChangeFrom = 0 } = wait;
  const { composerHeight, composerHeightListeners: listeners } = getRuntime();
  return new Promise((resolve) => {
    let settleTimer: ReturnType<typeof setTimeout> | undefined;
    let hasChanged = expectChangeFrom === 0;
    const finish = () => {
      clearTimeout(settleTimer);
      clearTimeout(timeout);
      listeners.delete(onHeight);
      resolve();
    };
    const onHeight = (height: number) => {
      hasChanged ||= height !== Math.round(expectChangeFrom);
      if (!hasChanged) return;
      clearTimeout(settleTimer);
      settleTimer = setTimeout(finish, settleMs);
    };
    const timeout = setTimeout(finish, timeoutMs);
    listeners.add(onHeight);
    onHeight(composerHeight);
  });
}
