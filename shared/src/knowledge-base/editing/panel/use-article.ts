import { useEffect, useState } from 'react';
import { useLatest } from '@/platform/use-latest';
import type { KbEditedPage } from '../props';

/** The text of a page as it stands on screen: null while another one is still there, or none. */
export function useArticle(page: KbEditedPage, pagePath: string | null): HTMLElement | null {
  const [article, setArticle] = useState<HTMLElement | null>(null);
  const latest = useLatest(page);
  useEffect(() => {
    const look = () => setArticle(latest.current.article());
    const scroller = latest.current.scroller();
    look();
    if (!scroller) return;
    // Another text is another element, so what happens within one need not be looked at.
    const watcher = new MutationObserver(look);
    watcher.observe(scroller, { childList: true, subtree: true });
    return () => watcher.disconnect();
  }, [latest]);
  return pagePath !== null && article?.dataset['page'] === pagePath ? article : null;
}
