import type { ReactNode } from 'react';
import styles from './file-label.module.css';

/** Text of a file card: the name, and below it type, size or origin. */
export const FileLabel = ({ name, children }: { name: string; children?: ReactNode }) => (
  <span className={styles.words}>
    <span className={styles.name}>{name}</span>
    <small className={styles.about}>{children}</small>
  </span>
);
