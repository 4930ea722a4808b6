import { useEffect } from 'react';

/** Maximum height of the notices at the lower window edge. */
const MAX_NOTICE_HEIGHT = 400;
/** Minimum distance of the element to the upper window edge; with less, notices above it do not fit. */
const MIN_SPACE_ABOVE = 300;

interface KeepUncoveredOptions {
  /** Selector of the most important part, used if there is not enough space above the whole element. */
  core?: string;
  /** Selector of an ancestor; without such an ancestor the element is ignored. */
  within?: string;
}

/**
 * Moves floating notices above an important element near the lower window edge, such as the message box of an empty
 * chat. Sets `--composer-top` and `--composer-below`. A docked message box reports its height by `usePageDock` instead.
 */
export function useKeepUncovered(
  element: HTMLElement | null,
  { core, within }: KeepUncoveredOptions = {},
): void {
  useEffect(() => {
    if (!element || typeof IntersectionObserver === 'undefined') return;
    const { style } = document.documentElement;
    let moveObserver: IntersectionObserver | undefined;
    const clear = () => {
      style.removeProperty('--composer-top');
      style.removeProperty('--composer-below');
    };
    const update = () => {
      moveObserver?.disconnect();
      const { left, top, right, bottom, height } = element.getBoundingClientRect();
      const box = core && top < MIN_SPACE_ABOVE ? element.querySelector(core) : null;
      const below = innerHeight - (box?.getBoundingClientRect().bottom ?? bottom);
      if (height && below < MAX_NOTICE_HEIGHT && (!within || element.closest(within))) {
        style.setProperty('--composer-top', `${Math.round(innerHeight - top)}px`);
        style.setProperty('--composer-below', `${Math.round(below)}px`);
      } else clear();
      // Detects moves: the observed area fits the element exactly, so any move changes the intersection.
      const frame = [top, innerWidth - right, innerHeight - bottom, left];
      let isFirst = true;
      moveObserver = new IntersectionObserver(
        ([entry]) => {
          // During an animation, it has already moved again before the first report.
          if (!isFirst || Math.abs((entry?.boundingClientRect.top ?? top) - top) >= 1) update();
          isFirst = false;
        },
        { rootMargin: frame.map((edge) => `${-Math.floor(edge)}px`).join(' '), threshold: 1 },
      );
      moveObserver.observe(element);
    };
    const onScroll = ({ target }: Event) => {
      if (target instanceof Node && target.contains(element)) update();
    };
    const resizeObserver = new ResizeObserver(update);
    resizeObserver.observe(element);
    // Transitions of `transform` move the element without an intersection report.
    const moves = ['resize', 'transitionend', 'animationend'];
    for (const type of moves) addEventListener(type, update);
    addEventListener('scroll', onScroll, { capture: true, passive: true });
    return () => {
      moveObserver?.disconnect();
      resizeObserver.disconnect();
      for (const type of moves) removeEventListener(type, update);
      removeEventListener('scroll', onScroll, { capture: true });
      clear();
    };
  }, [element, core, within]);
}
