import { useCallback, useLayoutEffect, useRef, useState, type MouseEvent } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';

/** Nearer than this to the end means being there. */
const NEAR = 48;
const AT_END = 8;
const GAP = 12;

const stateOf = ({ scrollTop: top, scrollHeight: height, clientHeight: room }: Element) => ({
  top,
  height,
  room,
});

/** Brings as much of it into view as fits below the line that was pressed. */
function showUnfolded(view: Element, toggle: Element): void {
  const [shown, head] = [view.getBoundingClientRect(), toggle.getBoundingClientRect()];
  const { bottom } = (toggle.parentElement ?? toggle).getBoundingClientRect();
  const hidden = bottom + NEAR - shown.bottom;
  if (hidden > 0) view.scrollTop += Math.max(0, Math.min(hidden, head.top - GAP - shown.top));
}

/**
 * Keeps the end of a growing list in view until the user scrolls up, and again once they are back. What is put in
 * before the first row leaves the lines in sight where they are.
 */
export function useFollowEnd(firstRow: string | undefined) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const [isFollowing, setFollowing] = useState(true);
  const follows = useRef(true);
  const seen = useRef({ top: 0, height: 0, room: 0 });
  const unfolding = useRef<Element | null>(null);
  const set = useCallback((next: boolean) => {
    follows.current = next;
    setFollowing(next);
  }, []);

  const goToEnd = useCallback(() => {
    set(true);
    if (box.current) box.current.scrollTop = box.current.scrollHeight;
  }, [set]);
  const glideToEnd = () => {
    set(true);
    box.current?.scrollTo({ top: box.current.scrollHeight, behavior: 'smooth' });
  };
  const keep = () => {
    const view = box.current;
    if (!view) return;
    if (unfolding.current) showUnfolded(view, unfolding.current);
    unfolding.current = null;
    if (follows.current) goToEnd();
    else if (view.scrollHeight - view.scrollTop - view.clientHeight < AT_END) set(true);
    seen.current = stateOf(view);
  };
  useOnLayout(content, keep);
  useOnLayout(box, keep);

  useLayoutEffect(() => {
    const view = box.current;
    if (!view || follows.current) return;
    view.scrollTop += view.scrollHeight - seen.current.height;
  }, [firstRow]);

  const onScroll = () => {
    const view = box.current;
    if (!view) return;
    const before = seen.current;
    const now = stateOf(view);
    const distance = now.height - now.top - now.room;
    // A list that became shorter, or got more room, moves by itself.
    const isMoved = now.height < before.height || now.room > before.room;
    const goesUp = now.top < before.top - 2 && !isMoved;
    seen.current = now;
    if (goesUp && distance >= AT_END) set(false);
    else if (distance < AT_END || (follows.current && distance < NEAR)) set(true);
  };
  /** What the user unfolds is read from its beginning. */
  const onClickCapture = ({ target }: MouseEvent) => {
    const toggle = (target as Element).closest('[aria-expanded]');
    if (!toggle) return;
    set(false);
    unfolding.current = toggle.getAttribute('aria-expanded') === 'false' ? toggle : null;
  };
  return { box, content, isFollowing, goToEnd, glideToEnd, handlers: { onScroll, onClickCapture } };
}
