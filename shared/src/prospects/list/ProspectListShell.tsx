import type { ComponentProps, ReactNode, RefObject } from 'react';
import { Spinner } from '@/design/controls/loading';
import { ProspectListPaginationBar, type ProspectListPaginationBarProps } from '@/design/controls/pager';
import styles from './list.module.css';

interface ListPagerProps extends ProspectListPaginationBarProps {
  /** More companies are loading, so there may be more pages. */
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
  /** Null if there is only one page. */
  pagination: ListPagerProps | null;
  /** Floats over the end of the list. It comes first in the tab order, before the buttons of all rows. */
  bar: ReactNode;
}

/** The scrolling list fills the available height; the pager stays below it. */
export const ProspectListShell = ({ scroller, pagination, bar, ...list }: ProspectListShellProps) => (
  <>
    <div className={styles.middle}>
      {bar}
      <div ref={scroller} className={styles.scroller} {...list} />
    </div>
    {pagination ? <ListPager {...pagination} /> : null}
  </>
);
