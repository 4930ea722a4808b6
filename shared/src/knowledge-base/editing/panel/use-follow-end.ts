import { useCallback, useLayoutEffect, useRef, useState, type MouseEvent } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';

/** Within this distance, in pixels, the end counts as reached. */
const END_TOLERANCE = 8;
/** Movements up to this many pixels do not count as scrolling up. */
const SCROLL_TOLERANCE = 2;
/** Space above and below an expanded section. */
const SPACE_ABOVE = 12;
const SPACE_BELOW = 48;

const positionOf = ({ scrollTop: top, scrollHeight: height, clientHeight: viewHeight }: Element) => ({
  top,
  height,
  viewHeight,
  isAtEnd: height - top - viewHeight < END_TOLERANCE,
});

/** Scrolls as much of an expanded section into view as fits below its header. */
function showExpanded(view: Element, toggle: Element): void {
  const [viewRect, headRect] = [view.getBoundingClientRect(), toggle.getBoundingClientRect()];
  const { bottom } = (toggle.parentElement ?? toggle).getBoundingClientRect();
  const hidden = bottom + SPACE_BELOW - viewRect.bottom;
  if (hidden > 0) view.scrollTop += Math.max(0, Math.min(hidden, headRect.top - SPACE_ABOVE - viewRect.top));
}

/**
 * Follows the end of a growing list until the user scrolls up, and again once they return to the end. Rows added at the
 * beginning do not move the visible ones.
 * @param firstRow the key of the first row
 * @returns `box` for the scrolling element with its `handlers`, `content` for the list in it
 */
export function useFollowEnd(firstRow: string | undefined) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const [isFollowing, setIsFollowing] = useState(true);
  /** The same, for callbacks. */
  const isFollowingRef = useRef(true);
  const lastPosition = useRef({ top: 0, height: 0, viewHeight: 0 });
  /** The toggle of a section that is being expanded. */
  const expanding = useRef<Element | null>(null);
  const follow = useCallback((next: boolean) => {
    isFollowingRef.current = next;
    setIsFollowing(next);
  }, []);

  const goToEnd = useCallback(() => {
    follow(true);
    if (box.current) box.current.scrollTop = box.current.scrollHeight;
  }, [follow]);
  /** Like `goToEnd`, with an animation. */
  const glideToEnd = () => {
    follow(true);
    box.current?.scrollTo({ top: box.current.scrollHeight, behavior: 'smooth' });
  };
  const onLayout = () => {
    const view = box.current;
    if (!view) return;
    if (expanding.current) showExpanded(view, expanding.current);
    expanding.current = null;
    if (isFollowingRef.current) goToEnd();
    else if (positionOf(view).isAtEnd) follow(true);
    lastPosition.current = positionOf(view);
  };
  useOnLayout(content, onLayout);
  useOnLayout(box, onLayout);

  // Rows were added at the beginning: keeps the visible ones in place.
  useLayoutEffect(() => {
    const view = box.current;
    if (!view || isFollowingRef.current) return;
    view.scrollTop += view.scrollHeight - lastPosition.current.height;
  }, [firstRow]);

  const onScroll = () => {
    const view = box.current;
    if (!view) return;
    const before = lastPosition.current;
    const current = positionOf(view);
    // A shorter list or a higher view also changes `scrollTop`.
    const isLayoutChange = current.height < before.height || current.viewHeight > before.viewHeight;
    const goesUp = current.top < before.top - SCROLL_TOLERANCE && !isLayoutChange;
    lastPosition.current = current;
    if (current.isAtEnd) follow(true);
    else if (goesUp) follow(false);
  };
  /** Runs before a section is expanded, whose beginning is then shown instead of the end of the list. */
  const onClickCapture = ({ target }: MouseEvent) => {
    const toggle = (target as Element).closest('[aria-expanded]');
    if (!toggle) return;
    follow(false);
    expanding.current = toggle.getAttribute('aria-expanded') === 'false' ? toggle : null;
  };
  return { box, content, isFollowing, goToEnd, glideToEnd, handlers: { onScroll, onClickCapture } };
}
