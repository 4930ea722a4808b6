import type { ReactNode } from 'react';
import styles from './agent-chip.module.css';

interface AgentChipProps {
  isChosen: boolean;
  /** The assistant has items that need the user. */
  isWaiting?: boolean;
  count?: number | undefined;
  onPress: () => void;
  children: ReactNode;
}

/** A filter chip for one assistant or for all. */
export const AgentChip = ({ isChosen, isWaiting = false, count, onPress, children }: AgentChipProps) => (
  <button
    type="button"
    className={styles.chip}
    aria-pressed={isChosen}
    data-waiting={isWaiting || undefined}
    onClick={onPress}
  >
    {typeof children === 'string' ? (
      <span className={styles.name} title={children}>
        {children}
      </span>
    ) : (
      children
    )}
    {count === undefined ? null : <span className={styles.count}>{count}</span>}
  </button>
);
