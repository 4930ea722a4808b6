import type { ReactNode } from 'react';
import styles from './overview.module.css';

/** Rotates its content continuously. */
export const Spinning = ({ children }: { children: ReactNode }) => (
  <span className={styles.spinning}>{children}</span>
);
