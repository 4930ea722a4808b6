import { useLayoutEffect, type RefObject } from 'react';
import { useLatest } from '@/platform/use-latest';
import { DEFAULT_ARROW_SIZE, DEFAULT_OFFSET, DEFAULT_SAFE_MARGIN } from './constants';
import { placeContent, type PlacingRules } from './place-content';

const DEFAULT_RULES: PlacingRules = {
  placement: 'bottom',
  offset: DEFAULT_OFFSET,
  allowFlip: true,
  safeMargin: DEFAULT_SAFE_MARGIN,
  arrowSize: DEFAULT_ARROW_SIZE,
  matchWidth: null,
  inline: false,
};

/** Keeps the content at its trigger, frame by frame, for as long as the pop-over is open. */
export function usePlacement(
  trigger: RefObject<HTMLElement | null>,
  content: RefObject<HTMLElement | null>,
  open: boolean,
  rules: Partial<PlacingRules>,
): void {
  const latest = useLatest(rules);
  useLayoutEffect(() => {
    if (!open) return;
    let frame = 0;
    const follow = () => {
      frame = requestAnimationFrame(follow);
      if (trigger.current && content.current) {
        placeContent(trigger.current, content.current, { ...DEFAULT_RULES, ...latest.current });
      }
    };
    // The first time before anything is painted, so the pop-over never shows elsewhere.
    follow();
    return () => cancelAnimationFrame(frame);
  }, [trigger, content, open, latest]);
}
