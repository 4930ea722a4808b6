import { startTransition, useLayoutEffect, useState, type RefObject } from 'react';

/** How far something may be from what can be seen to be drawn ahead. */
const AHEAD = '800px 0px';

const waiting = new WeakMap<Element, () => void>();
let observer: IntersectionObserver | undefined;
const observe = () =>
  (observer ??= new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) if (isIntersecting) waiting.get(target)?.();
    },
    // The second counts in boxes that scroll by themselves.
    { rootMargin: AHEAD, scrollMargin: AHEAD },
  ));

/** Whether a box has come near what can be seen; once it has, it stays so. */
export function useNearView(box: RefObject<Element | null>): boolean {
  const [isNear, setNear] = useState(typeof IntersectionObserver === 'undefined');
  useLayoutEffect(() => {
    const { current: element } = box;
    if (isNear || !element) return;
    // What is in view at once is drawn before the page is painted.
    const { top, bottom } = element.getBoundingClientRect();
    if (bottom > 0 && top < window.innerHeight) return setNear(true);
    // While somebody scrolls, the next frame comes first.
    waiting.set(element, () => startTransition(() => setNear(true)));
    observe().observe(element);
    return () => observe().unobserve(element);
  }, [box, isNear]);
  return isNear;
}
