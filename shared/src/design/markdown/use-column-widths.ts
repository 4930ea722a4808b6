import { useLayoutEffect, useRef, useState } from 'react';

const same = (one: readonly number[], other: readonly number[]): boolean =>
  one.length === other.length && one.every((width, index) => Math.abs(width - (other[index] ?? 0)) < 0.5);

/** The widths of a table's columns as its header has them, for the tables that continue it. */
export function useColumnWidths(wanted: boolean) {
  const table = useRef<HTMLTableElement>(null);
  const [widths, setWidths] = useState<readonly number[]>([]);
  useLayoutEffect(() => {
    const element = table.current;
    if (!wanted || !element) return undefined;
    const measure = () => {
      const now = [...(element.tHead?.rows[0]?.cells ?? [])].map(
        (cell) => cell.getBoundingClientRect().width,
      );
      setWidths((before) => (same(before, now) ? before : now));
    };
    measure();
    if (!('ResizeObserver' in window)) return undefined;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [wanted]);
  return { table, widths };
}
