import { TOUR_STEPS } from '@/conversation/tour';
import { getRuntime } from './runtime';

export function reportOnboardingComposerHeight(height: number): void {
  if (!(Number.isFinite(height) && height > 0)) return;
  const runtime = getRuntime();
  runtime.composerHeight = Math.round(height);
  for (const listener of runtime.composerHeightListeners) listener(runtime.composerHeight);
}

/** Hears of the composer and of the prompts that move it; gives the way to stop. */
export function followComposerHeight(): () => void {
  const observer = new ResizeObserver((entries) => {
    for (const { target } of entries) reportOnboardingComposerHeight((target as HTMLElement).offsetHeight);
  });
  for (const place of document.querySelectorAll(`[data-tour=${TOUR_STEPS.box}], [data-quick-prompts]`))
    observer.observe(place);
  return () => observer.disconnect();
}

interface Wait {
  timeoutMs?: number;
  settleMs?: number;
  /** Something is about to change this height: quiet counts only from then on. */
  expectChangeFrom?: number;
}

/** Waits until the composer stands still, `timeoutMs` at most. */
export function waitForComposerHeightStable(wait: Wait = {}): Promise<void> {
  const { timeoutMs = 450, settleMs = 120, expectChangeFrom = 0 } = wait;
  const { composerHeight, composerHeightListeners: listeners } = getRuntime();
  const former = expectChangeFrom > 0 ? Math.round(expectChangeFrom) : null;
  return new Promise((resolve) => {
    let settling: ReturnType<typeof setTimeout> | undefined;
    let hasChanged = false;
    const finish = () => {
      clearTimeout(settling);
      clearTimeout(patience);
      listeners.delete(hear);
      resolve();
    };
    const hear = (height: number) => {
      hasChanged ||= former === null || height !== former;
      if (!hasChanged) return;
      clearTimeout(settling);
      settling = setTimeout(finish, settleMs);
    };
    const patience = setTimeout(finish, timeoutMs);
    listeners.add(hear);
    hear(composerHeight);
  });
}
