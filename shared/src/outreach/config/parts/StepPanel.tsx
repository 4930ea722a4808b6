import type { FocusEvent, ReactNode } from 'react';
import styles from './steps.module.css';

interface StepPanelProps {
  tabs: ReactNode;
  children: ReactNode;
  /** The user goes on to something else in this window. */
  onLeave?: (() => void) | undefined;
}

/** One mail of a sequence, below the tabs of all. */
export function StepPanel({ tabs, children, onLeave }: StepPanelProps) {
  const blurred = ({ currentTarget, relatedTarget }: FocusEvent) => {
    // Another window in front leaves the focus where it is.
    const { activeElement } = document;
    if (!currentTarget.contains(relatedTarget) && !currentTarget.contains(activeElement)) onLeave?.();
  };
  return (
    <div className={styles.steps} onBlur={blurred}>
      {tabs}
      <div className={styles.panel}>{children}</div>
    </div>
  );
}
