import { useEffect, useRef, useState, type ReactNode } from 'react';
import styles from './customs.module.css';

/** Draws its content once it comes near the visible part of the page; far from it only its room is kept. */
export function NearView({ height, children }: { height: number; children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null);
  const [isNear, setNear] = useState(typeof IntersectionObserver === 'undefined');
  useEffect(() => {
    if (isNear || !place.current) return;
    const observer = new IntersectionObserver(
      (entries) => entries.some(({ isIntersecting }) => isIntersecting) && setNear(true),
      { rootMargin: '600px 0px' },
    );
    observer.observe(place.current);
    return () => observer.disconnect();
  }, [isNear]);
  return (
    <div
      ref={place}
      className={styles.near}
      style={isNear ? { containIntrinsicHeight: `auto ${height}px` } : { height }}
    >
      {isNear ? children : null}
    </div>
  );
}
