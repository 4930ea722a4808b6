import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import styles from './plans.module.css';

/** Nearer to an end than this counts as there. */
const SCROLL_EDGE_THRESHOLD = 8;

/** The plans side by side. Where they find no room the largest stand in view first, the others one press away. */
export function PlanRow({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  const [hidden, setHidden] = useState<'left' | 'right' | null>(null);

  const look = () => {
    const { scrollWidth, clientWidth, scrollLeft } = row.current!;
    const overflows = scrollWidth - clientWidth > SCROLL_EDGE_THRESHOLD;
    setHidden(overflows ? (scrollLeft > SCROLL_EDGE_THRESHOLD ? 'left' : 'right') : null);
    return overflows;
  };
  useLayoutEffect(() => {
    const box = row.current!;
    let overflowed = false;
    const measure = () => {
      const overflows = look();
      // Once, when the room gets too small: before the first picture, so nothing jumps.
      if (overflows && !overflowed) {
        box.scrollLeft = box.scrollWidth;
        look();
      }
      overflowed = overflows;
    };
    measure();
    if (typeof ResizeObserver === 'undefined') return;
    const observer = new ResizeObserver(measure);
    observer.observe(box);
    return () => observer.disconnect();
  }, []);

  const Chevron = hidden === 'left' ? ChevronLeft : ChevronRight;
  return (
    <div className={styles.frame}>
      <div ref={row} className={styles.row} onScroll={look}>
        {children}
      </div>
      {hidden ? (
        <button
          type="button"
          className={styles.edge}
          data-side={hidden}
          aria-label={hidden === 'left' ? '向左滚动' : '向右滚动'}
          onClick={() =>
            row.current?.scrollTo({
              left: hidden === 'left' ? 0 : row.current.scrollWidth,
              behavior: 'smooth',
            })
          }
        >
          <Chevron size={24} aria-hidden />
        </button>
      ) : null}
    </div>
  );
}
