import type { ReactNode } from 'react';
import styles from './sections.module.css';

/** A titled part of a section. */
export const SubSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className={styles.part}>
    <span className={styles.partTitle}>{title}</span>
    {children}
  </div>
);
