import styles from './header.module.css';

/** Number of companies in a list, on the corner of its button. */
export function CountBadge({ count }: { count: number }) {
  if (!(count > 0)) return null;
  return (
    <span className={styles.badge} data-wide={count > 9 || undefined}>
      {count > 99 ? '99+' : count}
    </span>
  );
}
