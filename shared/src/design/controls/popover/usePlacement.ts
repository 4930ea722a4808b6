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

/** Positions the content beside its trigger in every frame while the popover is open. */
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
    // The first call runs before paint, so that the popover is never visible at a wrong position.
    follow();
    return () => cancelAnimationFrame(frame);
  }, [trigger, content, open, latest]);
}
