import { useEffect } from 'react';

/** Nothing that floats at the lower edge is higher than this. */
const HIGHEST = 400;
/** Above a box that stands higher than this they would cover the window's head. */
const ROOM_ABOVE = 300;

interface KeptClear {
  /** The part of it that matters most, where there is no room above the whole. */
  core?: string;
  /** It counts only inside such an element. */
  within?: string;
}

/**
 * Keeps notices and offers off an element that the page is about, such as the text box of an empty chat, while it is near the
 * lower edge: they float above it. A text box that is docked there tells its height by `usePageDock`.
 */
export function useKeptClear(element: HTMLElement | null, { core, within }: KeptClear = {}): void {
  useEffect(() => {
    if (!element || typeof IntersectionObserver === 'undefined') return;
    const { style } = document.documentElement;
    let moved: IntersectionObserver | undefined;
    const clear = () => {
      style.removeProperty('--composer-top');
      style.removeProperty('--composer-below');
    };
    const look = () => {
      moved?.disconnect();
      const { left, top, right, bottom, height } = element.getBoundingClientRect();
      const box = core && top < ROOM_ABOVE ? element.querySelector(core) : null;
      const below = innerHeight - (box?.getBoundingClientRect().bottom ?? bottom);
      if (height && below < HIGHEST && (!within || element.closest(within))) {
        style.setProperty('--composer-top', `${Math.round(innerHeight - top)}px`);
        style.setProperty('--composer-below', `${Math.round(below)}px`);
      } else clear();
      // A frame that fits exactly: whatever pushes the box out of it is noticed.
      const frame = [top, innerWidth - right, innerHeight - bottom, left];
      let isFirst = true;
      moved = new IntersectionObserver(
        () => {
          if (!isFirst) look();
          isFirst = false;
        },
        { rootMargin: frame.map((edge) => `${-Math.floor(edge)}px`).join(' '), threshold: 1 },
      );
      moved.observe(element);
    };
    const onScroll = ({ target }: Event) => {
      if (target instanceof Node && target.contains(element)) look();
    };
    const resized = new ResizeObserver(look);
    resized.observe(element);
    addEventListener('resize', look);
    addEventListener('scroll', onScroll, { capture: true, passive: true });
    return () => {
      moved?.disconnect();
      resized.disconnect();
      removeEventListener('resize', look);
      removeEventListener('scroll', onScroll, { capture: true });
      clear();
    };
  }, [element, core, within]);
}
