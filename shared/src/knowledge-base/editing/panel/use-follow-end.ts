import { useCallback, useLayoutEffect, useRef, useState, type MouseEvent } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';

/** Nearer than this to the end means being there. */
const NEAR = 48;
const AT_END = 8;

/**
 * Keeps the end of a growing list in view until the user scrolls up, and again once they are back. What is put in
 * before the first row leaves the lines in sight where they are.
 */
export function useFollowEnd(firstRow: string | undefined) {
  const box = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const [isFollowing, setFollowing] = useState(true);
  const follows = useRef(true);
  const seen = useRef({ top: 0, height: 0 });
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
    if (follows.current) goToEnd();
    else if (view.scrollHeight - view.scrollTop - view.clientHeight < AT_END) set(true);
    seen.current.height = view.scrollHeight;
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
    const { scrollTop: top, scrollHeight: height, clientHeight } = view;
    const distance = height - top - clientHeight;
    // A list that became shorter moves by itself.
    const goesUp = top < seen.current.top - 2 && height >= seen.current.height;
    seen.current = { top, height };
    if (goesUp && distance >= AT_END) set(false);
    else if (distance < AT_END || (follows.current && distance < NEAR)) set(true);
  };
  /** What the user unfolds is read from its beginning. */
  const onClickCapture = ({ target }: MouseEvent) => {
    if ((target as Element).closest('[aria-expanded]')) set(false);
  };
  return { box, content, isFollowing, goToEnd, glideToEnd, handlers: { onScroll, onClickCapture } };
}
