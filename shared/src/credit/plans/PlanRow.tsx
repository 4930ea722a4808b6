import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import styles from './plans.module.css';

/** Within this distance the row counts as scrolled to its end. */
const SCROLL_EDGE_THRESHOLD = 8;

/** The plans in a row. If they do not fit, the row scrolls and starts with the largest plans visible. */
export function PlanRow({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  const [hidden, setHidden] = useState<'left' | 'right' | null>(null);

  const updateHidden = () => {
    const { scrollWidth, clientWidth, scrollLeft } = row.current!;
    const overflows = scrollWidth - clientWidth > SCROLL_EDGE_THRESHOLD;
    setHidden(overflows ? (scrollLeft > SCROLL_EDGE_THRESHOLD ? 'left' : 'right') : null);
    return overflows;
  };
  useLayoutEffect(() => {
    const box = row.current!;
    let overflowed = false;
    const measure = () => {
      const overflows = updateHidden();
      // Scrolls to the largest plans when the space becomes too small, before the first paint.
      if (overflows && !overflowed) {
        box.scrollLeft = box.scrollWidth;
        updateHidden();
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
      <div ref={row} className={styles.row} onScroll={updateHidden}>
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
