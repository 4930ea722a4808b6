import styles from './customs.module.css';
import { getPageRangeText, pageCount } from './pages';

/** Leafs through a list; not there when everything fits on one page. */
export function Pager({
  total,
  page,
  onPage,
}: {
  total: number;
  /** Counted from 1. */
  page: number;
  onPage: (page: number) => void;
}) {
  const last = pageCount(total);
  if (last <= 1) return null;
  return (
    <div className={styles.pager}>
      <button type="button" disabled={page <= 1} onClick={() => onPage(page - 1)}>
        上一页
      </button>
      <span aria-live="polite">{getPageRangeText(total, page)}</span>
      <button type="button" disabled={page >= last} onClick={() => onPage(page + 1)}>
        下一页
      </button>
    </div>
  );
}
