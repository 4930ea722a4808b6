import type { ReactNode } from 'react';
import styles from './content-card.module.css';

interface ContentCardProps {
  title?: string;
  actions?: ReactNode;
  /** It holds a `RowList` or a `DataTable` from edge to edge. */
  holdsRows?: boolean;
  /** Sets it off from the white of a dialog. */
  isGrey?: boolean;
  children: ReactNode;
}

/** The white card on a page. */
export const ContentCard = ({ title, actions, holdsRows, isGrey, children }: ContentCardProps) => (
  <section
    className={styles.card}
    data-rows={holdsRows || undefined}
    data-grey={isGrey || undefined}
    aria-label={title}
  >
    {title || actions ? (
      <header className={styles.head}>
        <h2>{title}</h2>
        {actions}
      </header>
    ) : null}
    {children}
  </section>
);
