import type { ReactNode } from 'react';
import styles from './parts.module.css';

/** A form field's hint with formatted content. */
export const Hint = ({ children }: { children: ReactNode }) => (
  <span className={styles.hint}>{children}</span>
);
