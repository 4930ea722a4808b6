import { useRef, type ReactNode } from 'react';
import { useNearView } from '@/design/controls/scroll';
import styles from './customs.module.css';

/** Renders an empty box of the estimated height until it comes near the viewport, and from then on its content. */
export function RenderNearViewport({ height, children }: { height: number; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  const wasNear = useNearView(box);
  return (
    <div
      ref={box}
      className={styles.near}
      style={wasNear ? { containIntrinsicHeight: `auto ${height}px` } : { height }}
    >
      {wasNear ? children : null}
    </div>
  );
}
