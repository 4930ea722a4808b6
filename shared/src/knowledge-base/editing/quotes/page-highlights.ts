import type { EditRole } from '../roles';
import { overlapsQuote, resolveAnchor } from './anchor';
import { textIndexOf, type TextRange } from './article-text';
import { clearHighlights, renderHighlights } from './paint';
import { sameQuote, type EditQuote } from './quote';
import { readStoredQuotes, writeStoredQuotes } from '../storage';

/** Each highlight belongs to a quote, which is stored on the device. */
export interface PageHighlights {
  /** Sets the visible text; null if the page has none. */
  show: (article: HTMLElement | null, role: EditRole, pagePath: string) => void;
  addHighlight: (quote: EditQuote) => void;
  /** Removes a quote's highlight, also on a page that is not open. */
  removeQuote: (quote: EditQuote) => void;
  /** Removes all highlights that overlap the passage. */
  removeHighlight: (range: TextRange) => void;
  isHighlighted: (range: TextRange) => boolean;
  dispose: () => void;
}

/** The highlighted passages of a page. A highlight whose passage no longer exists is deleted. */
export function createPageHighlights(owner: string): PageHighlights {
  let page: { article: HTMLElement; role: EditRole; pagePath: string } | null = null;
  /** The highlights with their positions in the visible text, which may have changed since they were created. */
  let visible: { quote: EditQuote; range: TextRange }[] = [];

  function applyHighlights(quotes: readonly EditQuote[]): void {
    if (!page) return;
    const { article } = page;
    const text = textIndexOf(article);
    visible = quotes.flatMap((quote) => {
      const range = resolveAnchor(quote, text);
      return range ? [{ quote, range }] : [];
    });
    renderHighlights(
      article,
      visible.map(({ range }) => range),
    );
  }
  /** Reads the stored highlights first, because another window may have changed them. */
  function updateQuotes(
    role: EditRole,
    pagePath: string,
    next: (quotes: readonly EditQuote[]) => EditQuote[],
  ) {
    const quotes = next(readStoredQuotes(owner, role, pagePath));
    writeStoredQuotes(owner, role, pagePath, quotes);
    if (page?.pagePath === pagePath) applyHighlights(quotes);
  }
  const clear = () => {
    if (page) clearHighlights(page.article);
    page = null;
    visible = [];
  };

  return {
    show(article, role, pagePath) {
      clear();
      if (!article?.textContent.trim()) return;
      page = { article, role, pagePath };
      applyHighlights(readStoredQuotes(owner, role, pagePath));
      writeStoredQuotes(
        owner,
        role,
        pagePath,
        visible.map(({ quote }) => quote),
      );
    },
    addHighlight(quote) {
      if (!page) return;
      updateQuotes(page.role, page.pagePath, (quotes) =>
        quotes.some((pageQuote) => sameQuote(pageQuote, quote)) ? [...quotes] : [...quotes, quote],
      );
    },
    removeQuote: (quote) =>
      updateQuotes(quote.role, quote.pagePath, (quotes) =>
        quotes.filter((pageQuote) => !sameQuote(pageQuote, quote)),
      ),
    removeHighlight(range) {
      if (!page) return;
      const removed = visible
        .filter((highlight) => overlapsQuote(highlight.range, range))
        .map(({ quote }) => quote);
      updateQuotes(page.role, page.pagePath, (quotes) =>
        quotes.filter((pageQuote) => !removed.some((other) => sameQuote(pageQuote, other))),
      );
    },
    isHighlighted: (range) => visible.some((highlight) => overlapsQuote(highlight.range, range)),
    dispose: clear,
  };
}
