import { rangesOf, type TextRange } from './article-text';

/** Styled in `panel/panel.module.css`. */
const HIGHLIGHT_NAME = 'vostrel-edit-quote';
const MARK_CLASS = 'edit-highlight';

const highlightRegistry = (): HighlightRegistry | undefined =>
  typeof CSS === 'undefined' || typeof Highlight === 'undefined' ? undefined : CSS.highlights;

export function clearHighlights(article: HTMLElement): void {
  highlightRegistry()?.delete(HIGHLIGHT_NAME);
  for (const mark of article.querySelectorAll(`mark.${MARK_CLASS}`)) mark.replaceWith(...mark.childNodes);
}

/** Highlights these passages only. Uses the CSS highlight API if available, which does not change the elements. */
export function renderHighlights(article: HTMLElement, textRanges: readonly TextRange[]): void {
  clearHighlights(article);
  const highlights = highlightRegistry();
  const rangesAt = ({ startOffset, endOffset }: TextRange) => rangesOf(article, startOffset, endOffset);
  if (highlights) {
    if (textRanges.length) highlights.set(HIGHLIGHT_NAME, new Highlight(...textRanges.flatMap(rangesAt)));
    return;
  }
  for (const textRange of textRanges)
    for (const range of rangesAt(textRange)) {
      const mark = document.createElement('mark');
      mark.className = MARK_CLASS;
      range.surroundContents(mark);
    }
}
