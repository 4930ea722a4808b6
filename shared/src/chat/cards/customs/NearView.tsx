import { useRef, type ReactNode } from 'react';
import { useNearView } from '@/design/controls/scroll';
import styles from './customs.module.css';

/** Draws its content once it comes near the visible part of the page; far from it only its room is kept. */
export function NearView({ height, children }: { height: number; children: ReactNode }) {
  const place = useRef<HTMLDivElement>(null);
  const isNear = useNearView(place);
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
