import { ChevronLeft } from 'lucide-react';
import type { ReactNode, Ref } from 'react';
import { IconButton } from '../controls/button';
import styles from './page.module.css';

interface PageProps {
  title: string;
  /** For a screen that stands in another one's place: leads back there. */
  onBack?: (() => unknown) | undefined;
  /** Buttons beside the title; at most one of them is filled. */
  actions?: ReactNode;
  /** Search and filters; they stay in view with the title. */
  toolbar?: ReactNode;
  /** A column of 1200 for tables; without it 880, for cards and reading. */
  wide?: boolean;
  /** The box that scrolls. */
  ref?: Ref<HTMLElement>;
  children: ReactNode;
}

/** The frame of a screen: title, toolbar, and a column of cards 12 apart. */
export const Page = ({ title, onBack, actions, toolbar, wide, ref, children }: PageProps) => (
  <section ref={ref} className={styles.page} data-wide={wide || undefined} aria-label={title}>
    <header className={styles.head}>
      <div className={styles.title}>
        {onBack ? <IconButton Icon={ChevronLeft} label="返回" onClick={() => onBack()} /> : null}
        <h1>{title}</h1>
        {actions}
      </div>
      {toolbar}
    </header>
    <div className={styles.body}>{children}</div>
  </section>
);

interface ToolbarProps {
  search?: ReactNode;
  /** At the right end: a count, a sort order. */
  end?: ReactNode;
  children?: ReactNode;
}

/** What narrows the list below it. */
export const Toolbar = ({ search, end, children }: ToolbarProps) => (
  <div className={styles.toolbar}>
    {search ? <div className={styles.search}>{search}</div> : null}
    {children}
    {end ? <div className={styles.end}>{end}</div> : null}
  </div>
);
