import { useEffect } from 'react';
import { TOUR_STEPS } from '@/conversation/tour';

/** Nothing that floats at the lower edge is higher than this. */
const HIGHEST = 400;
/** Above a box that stands higher than this they would cover the window's head. */
const ROOM_ABOVE = 300;

/**
 * Tells what floats above the page where the text box of an empty chat stands, as long as it is near the lower edge.
 * One that is docked there tells by itself (`usePageDock`).
 */
export function useComposerPlace(composer: HTMLElement): void {
  useEffect(() => {
    if (typeof IntersectionObserver === 'undefined') return;
    const { style } = document.documentElement;
    let moved: IntersectionObserver | undefined;
    const clear = () => {
      style.removeProperty('--composer-top');
      style.removeProperty('--composer-below');
    };
    const look = () => {
      moved?.disconnect();
      const { left, top, right, bottom, height } = composer.getBoundingClientRect();
      // There its quick actions may be covered, the box itself never.
      const box = top < ROOM_ABOVE ? composer.querySelector(`[data-tour=${TOUR_STEPS.box}]`) : null;
      const below = innerHeight - (box?.getBoundingClientRect().bottom ?? bottom);
      if (height && below < HIGHEST && composer.closest('[data-composer-slot]')) {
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
      moved.observe(composer);
    };
    const onScroll = ({ target }: Event) => {
      if (target instanceof Node && target.contains(composer)) look();
    };
    const resized = new ResizeObserver(look);
    resized.observe(composer);
    addEventListener('resize', look);
    addEventListener('scroll', onScroll, { capture: true, passive: true });
    return () => {
      moved?.disconnect();
      resized.disconnect();
      removeEventListener('resize', look);
      removeEventListener('scroll', onScroll, { capture: true });
      clear();
    };
  }, [composer]);
}
