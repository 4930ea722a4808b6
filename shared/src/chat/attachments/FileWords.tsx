import type { ReactNode } from 'react';
import styles from './file-words.module.css';

/** What a file's card says: its name, and below it its kind, size or origin. */
export const FileWords = ({ name, children }: { name: string; children?: ReactNode }) => (
  <span className={styles.words}>
    <span className={styles.name}>{name}</span>
    <small className={styles.about}>{children}</small>
  </span>
);
