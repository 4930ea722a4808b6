import { useRef, type ReactNode } from 'react';
import { useNearView } from '@/design/controls/scroll';
import styles from './customs.module.css';

/** Renders its content near the viewport; elsewhere an empty box of the estimated height. */
export function RenderNearViewport({ height, children }: { height: number; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  const isNear = useNearView(box);
  return (
    <div
      ref={box}
      className={styles.near}
      style={isNear ? { containIntrinsicHeight: `auto ${height}px` } : { height }}
    >
      {isNear ? children : null}
    </div>
  );
}
