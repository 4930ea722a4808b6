import type { ReactNode } from 'react';
import styles from './content-card.module.css';

interface ContentCardProps {
  title?: string;
  actions?: ReactNode;
  /** Removes the padding, for a `RowList` or a `DataTable`. */
  holdsRows?: boolean;
  /** A grey background, for cards in white dialogs. */
  isGrey?: boolean;
  children: ReactNode;
}

/** A card with an optional title and buttons. */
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
