import styles from './footer.module.css';

/** How many messages are unread: after a name in the docked footer, on the icon's corner in the rail. */
export const UnreadBadge = ({ count }: { count: number }) =>
  count > 0 ? <i className={styles.unread}>{count > 99 ? '99+' : count}</i> : null;
