import type { ReactNode } from 'react';
import styles from './footer.module.css';

/** An icon with the number of unread messages on its corner. */
export const UnreadBadge = ({ count, children }: { count: number; children: ReactNode }) => (
  <span className={styles.badged}>
    {children}
    {count > 0 ? <i>{count > 99 ? '99+' : count}</i> : null}
  </span>
);
