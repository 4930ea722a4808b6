import { useCallback, useLayoutEffect, useState, type RefObject } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';

type Widths = Readonly<Record<string, number>>;
const areSame = (one: Widths, other: Widths): boolean =>
  Object.keys(one).length === Object.keys(other).length &&
  Object.entries(one).every(([name, width]) => other[name] === width);

/**
 * Returns the width of the bar ("bar") and of each element inside it by its `data-width` name; 0 if there is none.
 * @param copy the invisible copy of the buttons inside the bar; it resizes when fonts are loaded
 */
export function useWidths(
  bar: RefObject<HTMLElement | null>,
  copy: RefObject<HTMLElement | null>,
): (name: string) => number {
  const [widths, setWidths] = useState<Widths>({});
  const measure = useCallback(() => {
    const parts = bar.current?.querySelectorAll<HTMLElement>('[data-width]') ?? [];
    const next: Record<string, number> = { bar: bar.current?.offsetWidth ?? 0 };
    for (const part of parts)
      next[part.dataset['width'] ?? ''] = Math.floor(part.getBoundingClientRect().width);
    setWidths((before) => (areSame(before, next) ? before : next));
  }, [bar]);
  useLayoutEffect(measure);
  useOnLayout(bar, measure);
  useOnLayout(copy, measure);
  return (name) => widths[name] ?? 0;
}
