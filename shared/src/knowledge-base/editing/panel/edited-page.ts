import { useEffect, useRef, useState } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import { useLatest } from '@/platform/use-latest';
import { rangesOf, type TextRange } from '../quotes/article-text';
import type { EditRole } from '../roles';

/** Publications in quick succession reload the page once. */
const REFRESH_DEBOUNCE_MS = 200;

/** The panel has appeared, and the sidebar has made room for it, within this time. */
const SETTLE_MS = 800;

/** The visible page that is being edited. */
export interface KbEditedPage {
  /** "#article-body"; its `data-page` is the page's path. */
  article: () => HTMLElement | null;
  scroller: () => HTMLElement | null;
  /** Reloads the text and keeps the scroll position. */
  refresh: () => void;
}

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

/** Reloads the visible page after the assistant may have changed it. */
export function useReloadOnPublished(page: KbEditedPage, visibleRole: EditRole): void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  useCrossPlatformEvent('kb-edit:published', ({ role }) => {
    // A page of the wiki may have changed together with the document that is named.
    if (role !== visibleRole && visibleRole !== 'wiki') return;
    clearTimeout(timer.current);
    timer.current = setTimeout(() => page.refresh(), REFRESH_DEBOUNCE_MS);
  });
}

/** Keeps a passage at its scroll position while the opening panel makes the page narrower. */
export function keepPassageInPlace(
  article: HTMLElement,
  scroller: HTMLElement | null,
  textRange: TextRange,
): void {
  const [passage] = rangesOf(article, textRange.startOffset, textRange.endOffset);
  if (!passage || !scroller || typeof ResizeObserver === 'undefined') return;
  const top = () => passage.getBoundingClientRect().top;
  const before = top();
  const observer = new ResizeObserver(() => scroller.scrollBy({ top: top() - before, behavior: 'instant' }));
  observer.observe(article);
  setTimeout(() => observer.disconnect(), SETTLE_MS);
}
