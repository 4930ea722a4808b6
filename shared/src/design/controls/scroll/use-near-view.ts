import { startTransition, useLayoutEffect, useState, type RefObject } from 'react';

/** Finds the closest scrolling ancestor. It must be the observer's root, as it clips everything outside its view. */
function findScroller(element: Element): Element | null {
  for (let box = element.parentElement; box; box = box.parentElement)
    if (box.scrollHeight > box.clientHeight && /auto|scroll/.test(getComputedStyle(box).overflowY))
      return box;
  return null;
}

const callbacks = new WeakMap<Element, () => void>();
/** Observers by root and margin, shared by all elements of a list. */
const observers = new WeakMap<Element, Map<number, IntersectionObserver>>();

function getObserver(element: Element, distance: number): IntersectionObserver {
  const root = findScroller(element);
  const margin = `${distance}px 0px`;
  const key = root ?? document.documentElement;
  const observersOfRoot = observers.get(key) ?? new Map<number, IntersectionObserver>();
  observers.set(key, observersOfRoot);
  const observer =
    observersOfRoot.get(distance) ??
    new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) if (isIntersecting) callbacks.get(target)?.();
      },
      // `scrollMargin` covers ancestors that start to scroll later. With a scrolling root both margins would add up.
      { root, rootMargin: margin, scrollMargin: root ? '0px' : margin },
    );
  observersOfRoot.set(distance, observer);
  return observer;
}

/**
 * Whether an element is or was close to the visible area; used to defer expensive rows.
 * @param distance to the visible area, in px
 */
export function useNearView(box: RefObject<Element | null>, distance = 800): boolean {
  const [isNear, setNear] = useState(typeof IntersectionObserver === 'undefined');
  useLayoutEffect(() => {
    const { current: element } = box;
    if (isNear || !element) return;
    // Elements that are visible from the start render before the first paint.
    const { top, bottom } = element.getBoundingClientRect();
    if (bottom > 0 && top < window.innerHeight) return setNear(true);
    // A transition, so that rendering does not delay scrolling.
    callbacks.set(element, () => startTransition(() => setNear(true)));
    const observer = getObserver(element, distance);
    observer.observe(element);
    return () => observer.unobserve(element);
  }, [box, isNear, distance]);
  return isNear;
}
