import { Button } from '@/design/controls/button';
import styles from './customs.module.css';
import { getPageRangeText, countCustomsPages } from './pages';

/** Page buttons for a list; hidden if everything fits on one page. */
export function Pager({
  total,
  page,
  onPage,
}: {
  total: number;
  /** Starts at 1. */
  page: number;
  onPage: (page: number) => void;
}) {
  const last = countCustomsPages(total);
  if (last <= 1) return null;
  return (
    <div className={styles.pager}>
      <Button size="small" disabled={page <= 1} onClick={() => onPage(page - 1)}>
        上一页
      </Button>
      <span aria-live="polite">{getPageRangeText(total, page)}</span>
      <Button size="small" disabled={page >= last} onClick={() => onPage(page + 1)}>
        下一页
      </Button>
    </div>
  );
}
