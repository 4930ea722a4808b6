import { rangesOf } from './article-text';
import type { Place } from './anchor';

/** The style of both forms stands in the panel's style sheet. */
const HIGHLIGHT_NAME = 'vostrel-edit-quote';
const MARK_CLASS = 'edit-highlight';

const named = (): HighlightRegistry | undefined =>
  typeof CSS === 'undefined' || typeof Highlight === 'undefined' ? undefined : CSS.highlights;

export function clearHighlights(article: HTMLElement | null): void {
  named()?.delete(HIGHLIGHT_NAME);
  for (const mark of article?.querySelectorAll(`mark.${MARK_CLASS}`) ?? [])
    mark.replaceWith(...mark.childNodes);
}

/** Marks these passages and no others. The elements are left alone wherever the browser can do without a change. */
export function renderHighlights(article: HTMLElement, places: readonly Place[]): void {
  clearHighlights(article);
  const highlights = named();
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
