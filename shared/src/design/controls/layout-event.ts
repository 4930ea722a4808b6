import { useEffect, useRef, type RefObject } from 'react';
import { useLatest } from '@/platform/use-latest';

/** The element's position in its parent and its outer size. */
interface LayoutEvent {
  nativeEvent: { layout: { x: number; y: number; width: number; height: number } };
}
export type LayoutCallback = (event: LayoutEvent) => void;

/** Reports the initial size of an element and every change; returns a function that stops it. */
function observeLayout(box: HTMLElement, latest: RefObject<LayoutCallback | undefined>): () => void {
  const report = () => {
    const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = box;
    latest.current?.({ nativeEvent: { layout: { x, y, width, height } } });
  };
  if (typeof ResizeObserver === 'undefined') {
    report();
    return () => undefined;
  }
  // The observer reports after layout; measuring earlier would force an additional layout.
  const observer = new ResizeObserver(report);
  observer.observe(box);
  return () => observer.disconnect();
}

/** Calls `onLayout` when the element appears and whenever its size changes. */
export function useOnLayout(
  element: RefObject<HTMLElement | null>,
  onLayout: LayoutCallback | undefined,
): void {
  const latest = useLatest(onLayout);
  const isEnabled = onLayout !== undefined;
  const observed = useRef<{ box: HTMLElement | null; stop?: (() => void) | undefined }>({ box: null });
  // After every render, as the element may have been replaced.
  useEffect(() => {
    const box = isEnabled ? element.current : null;
    if (box === observed.current.box) return;
    observed.current.stop?.();
    observed.current = { box, stop: box ? observeLayout(box, latest) : undefined };
  });
  useEffect(
    () => () => {
      observed.current.stop?.();
      observed.current = { box: null };
    },
    [],
  );
}
