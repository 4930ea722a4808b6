import type { ReactNode } from 'react';
import styles from './overview.module.css';

/** Turns for as long as it is shown. */
export const Spinning = ({ children }: { children: ReactNode }) => (
  <span className={styles.spinning}>{children}</span>
);
