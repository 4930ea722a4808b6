import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { hasFocusLeft } from '@/platform/focus-left';
import styles from './steps.module.css';

interface StepPanelProps {
  tabs: ReactNode;
  children: ReactNode;
  /** The user goes on to something else in this window, or closes it. */
  onLeave?: (() => void) | undefined;
}

/** One mail of a sequence, below the tabs of all. */
export function StepPanel({ tabs, children, onLeave }: StepPanelProps) {
  const leave = useEffectEvent(() => onLeave?.());
  useEffect(() => {
    // Early enough for what keeps the form on the device: that is written when the page hides.
    const close = () => leave();
    window.addEventListener('beforeunload', close);
    return () => window.removeEventListener('beforeunload', close);
  }, []);
  return (
    <div className={styles.steps} onBlur={(event) => (hasFocusLeft(event) ? onLeave?.() : undefined)}>
      {tabs}
      <div className={styles.panel}>{children}</div>
    </div>
  );
}
