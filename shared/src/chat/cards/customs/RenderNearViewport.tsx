import { useRef, type ReactNode } from 'react';
import { useNearView } from '@/design/controls/scroll';
import styles from './customs.module.css';

/** Renders an empty box of the estimated height until it comes near the viewport, and from then on its content. */
export function RenderNearViewport({ height, children }: { height: number; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null);
  const wasNear = useNearView(box);
  // The browser lays out the content only when it comes into view (`content-visibility`). Until then it reserves `height`.
  const style = wasNear ? { containIntrinsicHeight: `auto ${height}px` } : { height };
  return (
    <div ref={box} className={styles.near} style={style}>
      {wasNear ? children : null}
    </div>
  );
}
