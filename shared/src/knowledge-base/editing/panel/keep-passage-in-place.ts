import { rangesOf, type TextRange } from '../quotes/article-text';

/** The panel has appeared, and the sidebar has made room for it, within this time. */
const SETTLE_MS = 800;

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
