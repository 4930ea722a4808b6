import { useEffect, useRef } from 'react';

let lastHandled = 0;

/**
 * Scrolls to the results of chats when the user asked for them, and stays there while content above is loading.
 * Returns the ref of the section.
 * @param requestId the request's id from `nextRequestId`; each is handled once, so that a tab keeps its scroll position
 * when it is visible again
 */
export function useScrollToAnalysis(requestId: number | undefined, isLoaded: boolean) {
  const sectionRef = useRef<HTMLElement>(null);
  useEffect(() => {
    const [section, box] = [sectionRef.current, sectionRef.current?.closest('article')];
    if (!section?.parentElement || !box || !isLoaded || requestId === undefined || requestId <= lastHandled)
      return undefined;
    lastHandled = requestId;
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
    for (const eventType of ['wheel', 'pointerdown', 'keydown'])
      box.addEventListener(eventType, stop, { signal: isDone.signal, passive: true });
    return stop;
  }, [requestId, isLoaded]);
  return sectionRef;
}
