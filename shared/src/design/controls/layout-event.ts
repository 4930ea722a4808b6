import { useEffect, useRef, type RefObject } from 'react';
import { useLatest } from '@/platform/use-latest';

/** What `onLayout` reports: the element's place in its parent and its outer size. */
interface LayoutEvent {
  nativeEvent: { layout: { x: number; y: number; width: number; height: number } };
}
export type LayoutCallback = (event: LayoutEvent) => void;

/** Tells the size of an element, the first one too; gives the way to stop. */
function watch(box: HTMLElement, latest: RefObject<LayoutCallback | undefined>): () => void {
  const report = () => {
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = box;
    latest.current?.({ nativeEvent: { layout: { x, y, width, height } } });
  };
  if (typeof ResizeObserver === 'undefined') {
    report();
    return () => undefined;
  }
  // It tells once the page has been laid out: asking earlier would lay it out an extra time.
  const observer = new ResizeObserver(report);
  observer.observe(box);
  return () => observer.disconnect();
}

/** Calls `onLayout` when the element appears, also later than the component, and whenever its size changes. */
export function useOnLayout(
  element: RefObject<HTMLElement | null>,
  onLayout: LayoutCallback | undefined,
): void {
  const latest = useLatest(onLayout);
  const wanted = onLayout !== undefined;
  const watched = useRef<{ box: HTMLElement | null; stop?: (() => void) | undefined }>({ box: null });
  // After each drawing: another element may stand there now.
  useEffect(() => {
    const box = wanted ? element.current : null;
    if (box === watched.current.box) return;
    watched.current.stop?.();
    watched.current = { box, stop: box ? watch(box, latest) : undefined };
  });
  useEffect(
    () => () => {
      watched.current.stop?.();
      watched.current = { box: null };
    },
    [],
  );
}
