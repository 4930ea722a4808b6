import type { ComponentProps, ReactNode, RefObject } from 'react';
import { Spinner } from '@/design/controls/loading';
import { ProspectListPaginationBar, type ProspectListPaginationBarProps } from '@/design/controls/pager';
import styles from './list.module.css';

interface ListPagerProps extends ProspectListPaginationBarProps {
  /** Further companies are on their way: there may be more pages. */
  isGrowing: boolean;
}

export const ListPager = ({ isGrowing, ...pagination }: ListPagerProps) => (
  <div className={styles.pager}>
    {isGrowing ? (
      <span className={styles.growing}>
        <Spinner size={14} /> 加载中...
      </span>
    ) : null}
    <ProspectListPaginationBar {...pagination} />
  </div>
);

interface ProspectListShellProps extends ComponentProps<'div'> {
  scroller: RefObject<HTMLDivElement | null>;
  /** Null: there is one page alone. */
  pagination: ListPagerProps | null;
  /** Lies over the end of the list; the tab key reaches it before a hundred buttons of the rows. */
  bar: ReactNode;
}

/** What scrolls takes the height there is; the pager stays below it. */
export const ProspectListShell = ({ scroller, pagination, bar, ...list }: ProspectListShellProps) => (
  <>
    <div className={styles.middle}>
      {bar}
      <div ref={scroller} className={styles.scroller} {...list} />
    </div>
    {pagination ? <ListPager {...pagination} /> : null}
  </>
);
