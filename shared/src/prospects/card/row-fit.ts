import { useLayoutEffect, useState, type RefCallback } from 'react';

interface RowWidths {
  header: number;
  /** Width of flag, name, website and chips without truncation. */
  identity: number;
  actions: number;
  priority: number;
}

/** Between the three parts, in px. */
const GAPS = 16;

/** Whether the header needs more than one line; false until it is measured. */
export const needsNarrowRow = ({ header, identity, actions, priority }: RowWidths): boolean =>
  header > 0 && identity > 0 && identity + actions + priority + GAPS > header;

/** Shared by all rows. */
let observer: ResizeObserver | undefined;
const listeners = new WeakMap<Element, () => void>();
function onResize(element: Element, listener: () => void): () => void {
  if (typeof ResizeObserver === 'undefined') return () => {};
  observer ??= new ResizeObserver((entries) => {
    for (const measure of new Set(entries.map(({ target }) => listeners.get(target)))) measure?.();
  });
  listeners.set(element, listener);
  observer.observe(element);
  return () => observer?.unobserve(element);
}

type Part = keyof RowWidths;

function measureParts(onMeasure: (needsNarrow: boolean) => void) {
  const parts = new Map<Part, HTMLElement>();
  const width = (part: Part) => parts.get(part)?.offsetWidth ?? 0;
  const measure = () => {
    if (!parts.has('header')) return;
    onMeasure(
      needsNarrowRow({
        header: width('header'),
        identity: width('identity'),
        actions: width('actions'),
        priority: width('priority'),
      }),
    );
  };
  const refOf =
    (part: Part): RefCallback<HTMLElement> =>
    (element) => {
      if (!element) return;
      parts.set(part, element);
      const stop = onResize(element, measure);
      return () => {
        stop();
        if (parts.get(part) === element) parts.delete(part);
      };
    };
  return {
    measure,
    parts: {
      header: refOf('header'),
      identity: refOf('identity'),
      actions: refOf('actions'),
      priority: refOf('priority'),
    },
  };
}

/**
 * Measures whether a row's header fits into one line; null until it is known. Attach the returned refs to its parts.
 */
export function useRowFit() {
  const [needsNarrow, setNeedsNarrow] = useState<boolean | null>(null);
  const [{ measure, parts }] = useState(() => measureParts(setNeedsNarrow));
  // The observer only reports after the first paint, in which the actions would cover the name.
  useLayoutEffect(measure, [measure]);
  return { needsNarrow, parts };
}
