import type { EditRole } from '../roles';
import { resolveAnchor } from './anchor';
import { overlapsQuote, rangesOf, textIndexOf, type TextRange } from './article-text';
import { sameQuote, type EditQuote } from './quote';
import { readStoredQuotes, writeStoredQuotes } from '../storage';

/** Styled in `panel/panel.module.css`. */
const HIGHLIGHT_NAME = 'vostrel-edit-quote';
const MARK_CLASS = 'edit-highlight';

const highlightRegistry = (): HighlightRegistry | undefined =>
  typeof CSS === 'undefined' || typeof Highlight === 'undefined' ? undefined : CSS.highlights;

function clearHighlights(article: HTMLElement): void {
  highlightRegistry()?.delete(HIGHLIGHT_NAME);
  for (const mark of article.querySelectorAll(`mark.${MARK_CLASS}`)) mark.replaceWith(...mark.childNodes);
}

/** Highlights these passages only. Uses the CSS highlight API if available, which does not change the elements. */
function renderHighlights(article: HTMLElement, textRanges: readonly TextRange[]): void {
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

/** The highlighted passages of the visible page. Each belongs to a quote, which is stored on the device. */
export interface PageHighlights {
  /** Sets the visible text; null if the page has none. A highlight whose passage is missing in it is deleted. */
  show: (article: HTMLElement | null, role: EditRole, pagePath: string) => void;
  addHighlight: (quote: EditQuote) => void;
  /** Removes the highlight of a quote, also on a page that is not visible. */
  removeQuote: (quote: EditQuote) => void;
  /** Removes all highlights that overlap a passage of the visible text. */
  removeHighlight: (range: TextRange) => void;
  isHighlighted: (range: TextRange) => boolean;
  dispose: () => void;
}

export function createPageHighlights(owner: string): PageHighlights {
  let page: { article: HTMLElement; pagePath: string } | null = null;
  /** The highlights with their positions in the visible text, which may have changed since they were created. */
  let visible: { quote: EditQuote; range: TextRange }[] = [];

  function applyHighlights(article: HTMLElement, quotes: readonly EditQuote[]): void {
    const text = textIndexOf(article);
    visible = quotes.flatMap((quote) => {
      const range = resolveAnchor(quote, text);
      return range ? [{ quote, range }] : [];
    });
    const ranges = visible.map(({ range }) => range);
    renderHighlights(article, ranges);
  }
  /** Stores and shows the other highlights of the quote's page, and the quote itself if `isHighlighted`. */
  function change(quote: EditQuote, isHighlighted: boolean): void {
    const { role, pagePath } = quote;
    // Another window may have changed them.
    const stored = readStoredQuotes(owner, role, pagePath);
    const others = stored.filter((other) => !sameQuote(other, quote));
    const quotes = isHighlighted ? [...others, quote] : others;
    writeStoredQuotes(owner, role, pagePath, quotes);
    if (page?.pagePath === pagePath) applyHighlights(page.article, quotes);
  }
  const overlapping = (range: TextRange) =>
    visible.filter((highlight) => overlapsQuote(highlight.range, range));
  const clear = () => {
    if (page) clearHighlights(page.article);
    page = null;
    visible = [];
  };

  return {
    show(article, role, pagePath) {
      clear();
      if (!article?.textContent.trim()) return;
      page = { article, pagePath };
      applyHighlights(article, readStoredQuotes(owner, role, pagePath));
      const found = visible.map(({ quote }) => quote);
      writeStoredQuotes(owner, role, pagePath, found);
    },
    addHighlight: (quote) => change(quote, true),
    removeQuote: (quote) => change(quote, false),
    removeHighlight(range) {
      for (const { quote } of overlapping(range)) change(quote, false);
    },
    isHighlighted: (range) => overlapping(range).length > 0,
    dispose: clear,
  };
}
