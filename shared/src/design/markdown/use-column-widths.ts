import { useLayoutEffect, useRef, useState } from 'react';

const areEqual = (one: readonly number[], other: readonly number[]): boolean =>
  one.length === other.length && one.every((width, index) => Math.abs(width - (other[index] ?? 0)) < 0.5);

/** Measures the column widths of a table, to apply them to the tables that continue it. */
export function useColumnWidths(isEnabled: boolean) {
  const table = useRef<HTMLTableElement>(null);
  const [widths, setWidths] = useState<readonly number[]>([]);
  useLayoutEffect(() => {
    const element = table.current;
    if (!isEnabled || !element) return undefined;
    const measure = () => {
      const current = [...(element.tHead?.rows[0]?.cells ?? [])].map(
        (cell) => cell.getBoundingClientRect().width,
      );
      setWidths((before) => (areEqual(before, current) ? before : current));
    };
    measure();
    if (!('ResizeObserver' in window)) return undefined;
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [isEnabled]);
  return { table, widths };
}
