import { rangesOf } from './article-text';
import type { Place } from './anchor';

/** Styled in `panel/panel.module.css`. */
const HIGHLIGHT_NAME = 'vostrel-edit-quote';
const MARK_CLASS = 'edit-highlight';

const highlightRegistry = (): HighlightRegistry | undefined =>
  typeof CSS === 'undefined' || typeof Highlight === 'undefined' ? undefined : CSS.highlights;

export function clearHighlights(article: HTMLElement | null): void {
  highlightRegistry()?.delete(HIGHLIGHT_NAME);
  for (const mark of article?.querySelectorAll(`mark.${MARK_CLASS}`) ?? [])
    mark.replaceWith(...mark.childNodes);
}

/** Highlights these passages only. Uses the CSS highlight API if available, which does not change the elements. */
export function renderHighlights(article: HTMLElement, places: readonly Place[]): void {
  clearHighlights(article);
  const highlights = highlightRegistry();
  const rangesAt = ({ startOffset, endOffset }: Place) => rangesOf(article, startOffset, endOffset);
  if (highlights) {
    if (places.length) highlights.set(HIGHLIGHT_NAME, new Highlight(...places.flatMap(rangesAt)));
    return;
  }
  for (const place of places)
    for (const range of rangesAt(place)) {
      const mark = document.createElement('mark');
      mark.className = MARK_CLASS;
      range.surroundContents(mark);
    }
}
