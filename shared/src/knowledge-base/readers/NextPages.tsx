/*
 * Looks up the open page in the flattened navigation and links to the entries directly before and
 * after it.
 */
import { useMemo } from 'react';
import type { KbNavEntry } from '../api/records';
import { flattenKnowledgeBasePages } from '../view/tree';
import styles from './readers.module.css';

interface NextPagesProps {
  nav: readonly KbNavEntry[];
  path: string;
  onOpenPage: (path: string) => void;
}
/** Links to the previous and next page, in the order of the directory. */
export function NextPages({ nav, path, onOpenPage }: NextPagesProps) {
  const pages = useMemo(() => flattenKnowledgeBasePages(nav), [nav]);
  const index = pages.findIndex((page) => page.path === path);
  // A path that is not in the list has index -1, and without this check pages[0] would be offered
  // as its next page. For the first page, pages[-1] is undefined, so only the next link is left.
  const [previous, next] = index < 0 ? [] : [pages[index - 1], pages[index + 1]];
  if (!previous && !next) return null;

  const link = (page: KbNavEntry | undefined, label: string) => {
    // The empty element keeps the next link the second child of the pager when there is no
    // previous page.
    if (!page) return <span />;
    const title = page.title || page.displayName || page.path;
    return (
      <button type="button" aria-label={`${label} ${title}`} onClick={() => onOpenPage(page.path)}>
        <small>{label}</small>
        <span className="sw-one-line">{title}</span>
      </button>
    );
  };
  return (
    <nav className={styles['pager']} aria-label="上一篇与下一篇">
      {link(previous, '上一篇')}
      {link(next, '下一篇')}
    </nav>
  );
}
