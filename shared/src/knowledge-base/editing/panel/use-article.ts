import { useEffect, useState } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { KbEditedPage } from '../props';

/** The element with the text of the given page; null while it is not rendered. */
export function useArticle(page: KbEditedPage, pagePath: string): HTMLElement | null {
  const [article, setArticle] = useState<HTMLElement | null>(null);
  const latest = useLatest(page);
  useEffect(() => {
    const update = () => setArticle(latest.current.article());
    const scroller = latest.current.scroller();
    update();
    if (!scroller) return;
    // A changed text always gets a new element, so changes within it can be ignored.
    const observer = new MutationObserver(update);
    observer.observe(scroller, { childList: true, subtree: true });
    return () => observer.disconnect();
  }, [latest]);
  return article?.dataset['page'] === pagePath ? article : null;
}
