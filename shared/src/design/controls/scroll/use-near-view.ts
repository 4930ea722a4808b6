import { startTransition, useLayoutEffect, useState, type RefObject } from 'react';

/** What scrolls by itself around an element: boxes beyond it would cut off whatever is not yet in sight. */
function scrollerOf(element: Element): Element | null {
  for (let box = element.parentElement; box; box = box.parentElement)
    if (box.scrollHeight > box.clientHeight && /auto|scroll/.test(getComputedStyle(box).overflowY))
      return box;
  return null;
}

const waiting = new WeakMap<Element, () => void>();
const observers = new WeakMap<Element, Map<number, IntersectionObserver>>();
function observerFor(element: Element, ahead: number): IntersectionObserver {
  const root = scrollerOf(element);
  const margin = `${ahead}px 0px`;
  const owner = root ?? document.documentElement;
  const known = observers.get(owner) ?? new Map<number, IntersectionObserver>();
  observers.set(owner, known);
  const observer =
    known.get(ahead) ??
    new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) if (isIntersecting) waiting.get(target)?.();
      },
      // The second counts in boxes that come to scroll later; it would be added to the first in one that does already.
      { root, rootMargin: margin, scrollMargin: root ? '0px' : margin },
    );
  known.set(ahead, observer);
  return observer;
}

/**
 * Whether a box has come near what can be seen; once it has, it stays so.
 * @param ahead how far it may be from there, in px
 */
export function useNearView(box: RefObject<Element | null>, ahead = 800): boolean {
  const [isNear, setNear] = useState(typeof IntersectionObserver === 'undefined');
  useLayoutEffect(() => {
    const { current: element } = box;
    if (isNear || !element) return;
    // What is in view at once is drawn before the page is painted.
    const { top, bottom } = element.getBoundingClientRect();
    if (bottom > 0 && top < window.innerHeight) return setNear(true);
    // While somebody scrolls, the next frame comes first.
    waiting.set(element, () => startTransition(() => setNear(true)));
    const observer = observerFor(element, ahead);
    observer.observe(element);
    return () => observer.unobserve(element);
  }, [box, isNear, ahead]);
  return isNear;
}
