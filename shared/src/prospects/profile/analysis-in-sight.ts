import { useEffect, useRef } from 'react';

let answered = 0;

/**
 * For the place where a chat's findings begin: a press that asked for them finds them in sight, below all else that is known
 * of the company, also while that is still coming.
 * @param press what names it (`nextPress`); each counts once, so that a tab that comes back stands where it was left
 */
export function useAnalysisInSight(press: number | undefined, isThere: boolean) {
  const place = useRef<HTMLElement>(null);
  useEffect(() => {
    const [section, box] = [place.current, place.current?.closest('article')];
    if (!section?.parentElement || !box || !isThere || press === undefined || press <= answered)
      return undefined;
    answered = press;
    if (typeof ResizeObserver === 'undefined') return undefined;
    const observer = new ResizeObserver(() => {
      const head = box.querySelector('header')?.offsetHeight ?? 0;
      box.scrollTop += section.getBoundingClientRect().top - box.getBoundingClientRect().top - head;
    });
    observer.observe(section.parentElement);
    const isDone = new AbortController();
    const stop = () => {
      observer.disconnect();
      isDone.abort();
    };
    for (const touch of ['wheel', 'pointerdown', 'keydown'])
      box.addEventListener(touch, stop, { signal: isDone.signal, passive: true });
    return stop;
  }, [press, isThere]);
  return place;
}
