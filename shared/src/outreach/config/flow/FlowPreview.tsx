import { MoveRight, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { Spinner } from '@/design/controls/loading';
import styles from './flow.module.css';

/** Shows where companies come from and go to: two `FlowCard`s with a `FlowArrow` between them. */
export const FlowPreview = ({ title, children }: { title?: string; children: ReactNode }) => (
  <div className={styles.preview}>
    {title ? (
      <h4>
        <i aria-hidden />
        {title}
      </h4>
    ) : null}
    <div className={styles.stages} data-untitled={!title || undefined}>
      {children}
    </div>
  </div>
);

interface FlowArrowProps {
  above?: string;
  below?: string;
  /** A button that moves companies to the next stage. */
  action?: { label: string; Icon: LucideIcon; isBusy?: boolean; disabled: boolean; onPress: () => void };
}

export const FlowArrow = ({ above, below, action }: FlowArrowProps) => (
  <div className={styles.step}>
    {above}
    <MoveRight size={28} strokeWidth={1.4} aria-hidden />
    {below}
    {action ? (
      <Button size="small" disabled={action.disabled} onClick={action.onPress}>
        {action.isBusy ? <Spinner size={14} /> : <action.Icon size={14} aria-hidden />}
        {action.label}
      </Button>
    ) : null}
  </div>
);
