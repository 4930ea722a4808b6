import type { Place } from '../quotes/anchor';
import { rangesOf } from '../quotes/article-text';

/** The sidebar and the panel take this long to find their widths. */
const SETTLE_MS = 800;

/** A panel that opens leaves the page less room: this passage stays at its height while the text finds its new lines. */
export function keepInPlace(article: HTMLElement, scroller: HTMLElement | null, place: Place): void {
  const [passage] = rangesOf(article, place.startOffset, place.endOffset);
  if (!passage || !scroller || typeof ResizeObserver === 'undefined') return;
  const top = () => passage.getBoundingClientRect().top;
  const before = top();
  const watcher = new ResizeObserver(() => scroller.scrollBy({ top: top() - before, behavior: 'instant' }));
  watcher.observe(article);
  setTimeout(() => watcher.disconnect(), SETTLE_MS);
}
