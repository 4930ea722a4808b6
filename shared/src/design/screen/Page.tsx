import { ChevronLeft } from 'lucide-react';
import type { ReactNode, Ref } from 'react';
import { IconButton } from '../controls/button';
import styles from './page.module.css';

interface PageProps {
  title: string;
  /** Shows a back button. */
  onBack?: (() => unknown) | undefined;
  /** Buttons beside the title; at most one of them is `primary`. */
  actions?: ReactNode;
  /** Search and filters; stays visible with the title while the page scrolls. */
  toolbar?: ReactNode;
  /** A content width of 1200 px for tables instead of 880 px. */
  wide?: boolean;
  /** The scrolling element. */
  ref?: Ref<HTMLElement>;
  children: ReactNode;
}

/** The frame of a screen: title, toolbar and a column of cards. */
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

/** Search, filters and counts above a list. */
export const Toolbar = ({ search, end, children }: ToolbarProps) => (
  <div className={styles.toolbar}>
    {search ? <div className={styles.search}>{search}</div> : null}
    {children}
    {end ? <div className={styles.end}>{end}</div> : null}
  </div>
);
