import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react';

/** What `onLayout` reports: the element's place in its parent and its outer size. */
interface LayoutEvent {
  nativeEvent: { layout: { x: number; y: number; width: number; height: number } };
}
export type LayoutCallback = (event: LayoutEvent) => void;

/** Calls `onLayout` when the element appears and whenever its size changes. */
export function useOnLayout(
  element: RefObject<HTMLElement | null>,
  onLayout: LayoutCallback | undefined,
): void {
  const latest = useRef(onLayout);
  // The size that a drawing has given is reported before its other effects run.
  useLayoutEffect(() => {
    latest.current = onLayout;
  });
  const wanted = onLayout !== undefined;
  useEffect(() => {
    const box = element.current;
    if (!wanted || !box) return;
    const report = () => {
      const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = box;
      latest.current?.({ nativeEvent: { layout: { x, y, width, height } } });
    };
    if (typeof ResizeObserver === 'undefined') return report();
    // Tells the first size too, once the page has been laid out: asking earlier would lay it out an extra time.
    const observer = new ResizeObserver(report);
    observer.observe(box);
    return () => observer.disconnect();
  }, [element, wanted]);
}
