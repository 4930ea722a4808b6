import { X } from 'lucide-react';
import type { ReactNode, Ref } from 'react';
import { IconButton } from '../controls/button';
import { getFirstCharacter } from '../values/first-character';
import styles from './detail.module.css';

/** Everything about one thing, in a side sheet or a panel: `DetailHead`, then `Section`s. It scrolls by itself. */
export const Detail = ({ ref, children }: { ref?: Ref<HTMLElement>; children: ReactNode }) => (
  <article ref={ref} className={styles.detail}>
    {children}
  </article>
);

interface DetailHeadProps {
  name: string;
  second?: ReactNode;
  /** A picture of 44 px; without it the name's first character. */
  face?: ReactNode;
  isCompany?: boolean;
  /** Small buttons below the name. */
  actions?: ReactNode;
  onClose?: () => unknown;
}

export const DetailHead = ({ name, second, face, isCompany, actions, onClose }: DetailHeadProps) => (
  <header className={styles.head}>
    {face ?? (
      <span className={styles.face} data-company={isCompany || undefined} aria-hidden>
        {getFirstCharacter(name)}
      </span>
    )}
    <div>
      <h2>{name}</h2>
      {second ? <p>{second}</p> : null}
    </div>
    {onClose ? <IconButton Icon={X} label="关闭" className={styles.close} onClick={() => onClose()} /> : null}
    {actions ? <div className={styles.actions}>{actions}</div> : null}
  </header>
);

/** A titled part of a detail view. */
export const Section = ({
  title,
  count,
  children,
}: {
  title: string;
  count?: number;
  children: ReactNode;
}) => (
  <section className={styles.section}>
    <h3>
      {title}
      {count ? <span>{count}</span> : null}
    </h3>
    {children}
  </section>
);

export const Facts = ({ children }: { children: ReactNode }) => <dl className={styles.facts}>{children}</dl>;

/** A line of facts; left out when there is nothing to say. */
export const Fact = ({ label, children }: { label: string; children: ReactNode }) =>
  children ? (
    <div>
      <dt>{label}</dt>
      <dd>{children}</dd>
    </div>
  ) : null;
