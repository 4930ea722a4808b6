import type { CSSProperties, ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './scroll-box.module.css';

interface ScrollBoxProps {
  /** How high it may grow, in px; without it, it takes the room there is. */
  most?: number | undefined;
  children: ReactNode;
}

/** The list of a dialog. */
export function ScrollBox({ most, children }: ScrollBoxProps) {
  const size: CSSProperties & Record<`--${string}`, string> = { '--most': `${most ?? 0}px` };
  return (
    <div className={classes(styles.box, most === undefined && styles.fills)} style={size}>
      {children}
    </div>
  );
}
