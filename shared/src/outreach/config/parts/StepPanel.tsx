import type { ReactNode } from 'react';
import styles from './steps.module.css';

/** One mail of a sequence, below the tabs of all. */
export const StepPanel = ({ tabs, children }: { tabs: ReactNode; children: ReactNode }) => (
  <div className={styles.steps}>
    {tabs}
    <div className={styles.panel}>{children}</div>
  </div>
);
