import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { hasFocusLeft } from '@/platform/focus-left';
import styles from './steps.module.css';

interface StepPanelProps {
  tabs: ReactNode;
  children: ReactNode;
  /** Called when focus moves elsewhere in this window, or the window closes. */
  onLeave: () => void;
}

/** The selected mail of a sequence, below the tabs. */
export function StepPanel({ tabs, children, onLeave }: StepPanelProps) {
  const leave = useEffectEvent(onLeave);
  useEffect(() => {
    // Must run before the page hides, since the form's draft is stored on the device then.
    const close = () => leave();
    window.addEventListener('beforeunload', close);
    return () => window.removeEventListener('beforeunload', close);
  }, []);
  return (
    <div className={styles.steps} onBlur={(event) => (hasFocusLeft(event) ? onLeave() : undefined)}>
      {tabs}
      <div className={styles.panel}>{children}</div>
    </div>
  );
}
