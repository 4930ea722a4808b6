import styles from './footer.module.css';

/** The number of unread messages. */
export const UnreadBadge = ({ count }: { count: number }) =>
  count > 0 ? <i className={styles.unread}>{count > 99 ? '99+' : count}</i> : null;
