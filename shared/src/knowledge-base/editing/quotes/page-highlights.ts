import type { EditRole } from '../roles';
import { overlapsQuote, resolveAnchor, type Place } from './anchor';
import { textIndexOf } from './article-text';
import { sameQuote } from './draft';
import { clearHighlights, renderHighlights } from './paint';
import type { EditQuote } from './quote';
import { readStoredQuotes, writeStoredQuotes } from './stored';

export interface PageHighlights {
  /** The text that is on screen now; null when the page has none. */
  show: (article: HTMLElement | null, role: EditRole, pagePath: string) => void;
  addHighlight: (quote: EditQuote) => void;
  /** Also of another page than the one on screen. */
  removeQuote: (quote: EditQuote) => void;
  /** Takes away everything marked there. */
  removeHighlight: (place: Place) => void;
  isHighlighted: (place: Place) => boolean;
  dispose: () => void;
}

/** The passages marked on a page. One that its text no longer has loses its mark for good. */
export function createPageHighlights(owner: string): PageHighlights {
  let page: { article: HTMLElement; role: EditRole; pagePath: string } | null = null;
  /** Where they stand in the text on screen; it may have changed since they were made. */
  let painted: { quote: EditQuote; place: Place }[] = [];

  function paint(quotes: readonly EditQuote[]): void {
    if (!page) return;
    const { article } = page;
    const text = textIndexOf(article);
    painted = quotes.flatMap((quote) => {
      const place = resolveAnchor(quote, text);
      return place ? [{ quote, place }] : [];
    });
    renderHighlights(
      article,
      painted.map(({ place }) => place),
    );
  }
  /** Begins with what is stored by now: another window may have marked something since. */
  function change(role: EditRole, pagePath: string, next: (quotes: readonly EditQuote[]) => EditQuote[]) {
    const quotes = next(readStoredQuotes(owner, role, pagePath));
    writeStoredQuotes(owner, role, pagePath, quotes);
    if (page?.pagePath === pagePath) paint(quotes);
  }
  const clear = () => {
    if (page) clearHighlights(page.article);
    page = null;
    painted = [];
  };

  return {
    show(article, role, pagePath) {
      clear();
      if (!article?.textContent.trim()) return;
      page = { article, role, pagePath };
      paint(readStoredQuotes(owner, role, pagePath));
      writeStoredQuotes(
        owner,
        role,
        pagePath,
        painted.map(({ quote }) => quote),
      );
    },
    addHighlight(quote) {
      if (!page) return;
      change(page.role, page.pagePath, (quotes) =>
        quotes.some((one) => sameQuote(one, quote)) ? [...quotes] : [...quotes, quote],
      );
    },
    removeQuote: (quote) =>
      change(quote.role, quote.pagePath, (quotes) => quotes.filter((one) => !sameQuote(one, quote))),
    removeHighlight(place) {
      if (!page) return;
      const removed = painted.filter((one) => overlapsQuote(one.place, place)).map(({ quote }) => quote);
      change(page.role, page.pagePath, (quotes) =>
        quotes.filter((one) => !removed.some((other) => sameQuote(one, other))),
      );
    },
    isHighlighted: (place) => painted.some((one) => overlapsQuote(one.place, place)),
    dispose: clear,
  };
}
