import { X } from 'lucide-react';
import type { ReactNode, Ref } from 'react';
import { IconButton } from '../controls/button';
import { getFirstCharacter } from '../values/first-character';
import styles from './detail.module.css';

/** The scrolling container of a detail view, in a side sheet or a panel; contains a `DetailHead` and `Section`s. */
export const Detail = ({ ref, children }: { ref?: Ref<HTMLElement>; children: ReactNode }) => (
  <article ref={ref} className={styles.detail}>
    {children}
  </article>
);

interface DetailHeadProps {
  name: string;
  second?: ReactNode;
  /** A picture of 44 px; by default the first character of the name. */
  avatar?: ReactNode;
  isCompany?: boolean;
  /** Small buttons below the name. */
  actions?: ReactNode;
  onClose?: () => unknown;
}

export const DetailHead = ({ name, second, avatar, isCompany, actions, onClose }: DetailHeadProps) => (
  <header className={styles.head}>
    {avatar ?? (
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

/** A section of a detail view. */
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

/** A labelled value; not rendered if it is empty. */
export const Fact = ({ label, children }: { label: string; children: ReactNode }) =>
  children ? (
    <div>
      <dt>{label}</dt>
      <dd>{children}</dd>
    </div>
  ) : null;
