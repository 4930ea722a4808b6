import type { ReactNode } from 'react';
import { hasFocusLeft } from '@/platform/focus-left';
import styles from './steps.module.css';

interface StepPanelProps {
  tabs: ReactNode;
  children: ReactNode;
  /** The user goes on to something else in this window. */
  onLeave?: (() => void) | undefined;
}

/** One mail of a sequence, below the tabs of all. */
export const StepPanel = ({ tabs, children, onLeave }: StepPanelProps) => (
  <div className={styles.steps} onBlur={(event) => (hasFocusLeft(event) ? onLeave?.() : undefined)}>
    {tabs}
    <div className={styles.panel}>{children}</div>
  </div>
);
