import type { ReactNode } from 'react';
import styles from './parts.module.css';

/** A hint under a field's label that is more than plain text. */
export const Hint = ({ children }: { children: ReactNode }) => (
  <span className={styles.hint}>{children}</span>
);
