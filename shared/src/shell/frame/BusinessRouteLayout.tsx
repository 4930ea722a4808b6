import type { ReactNode } from 'react';
import styles from './frame.module.css';

/** The frame around every business page: the main sidebar on the left, the page on the right. */
export function BusinessRouteLayout({ children }: { routePath: string; children?: ReactNode }) {
  return (
    <div className={styles.frame}>
      <nav className={styles.sidebar} aria-label="主导航" />
      <main className={styles.content}>{children}</main>
    </div>
  );
}
