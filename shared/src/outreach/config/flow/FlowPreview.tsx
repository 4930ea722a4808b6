import { MoveRight, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import styles from './flow.module.css';

/** Two `FlowCard`s with a `FlowStep` between them: where companies come from and where they go. */
export const FlowPreview = ({ title, children }: { title?: string; children: ReactNode }) => (
  <div className={styles.preview}>
    {title ? (
      <h4>
        <i aria-hidden />
        {title}
      </h4>
    ) : null}
    <div className={styles.way} data-has-words={title ? undefined : true}>
      {children}
    </div>
  </div>
);

interface FlowStepProps {
  above?: string;
  below?: string;
  /** Takes companies along now. */
  deed?: { label: string; Icon: LucideIcon; isBusy?: boolean; disabled: boolean; onPress: () => void };
}

export const FlowStep = ({ above, below, deed }: FlowStepProps) => (
  <div className={styles.step}>
    {above}
    <MoveRight size={28} strokeWidth={1.4} aria-hidden />
    {below}
    {deed ? (
      <Button size="small" disabled={deed.disabled} onClick={deed.onPress}>
        {deed.isBusy ? <Spinner size={14} /> : <deed.Icon size={14} aria-hidden />}
        {deed.label}
      </Button>
    ) : null}
  </div>
);
