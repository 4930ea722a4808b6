import type { CSSProperties, ReactNode } from 'react';
import { classes } from '@/design/controls/style';
import styles from './scroll-box.module.css';

interface ScrollBoxProps {
  /** Maximum height in px; by default it fills the available height. */
  maxHeight?: number | undefined;
  children: ReactNode;
}

/** The scrolling list of a dialog. */
export function ScrollBox({ maxHeight, children }: ScrollBoxProps) {
  const size: CSSProperties & Record<`--${string}`, string> = { '--max-height': `${maxHeight ?? 0}px` };
  return (
    <div className={classes(styles.box, maxHeight === undefined && styles.fills)} style={size}>
      {children}
    </div>
  );
}
