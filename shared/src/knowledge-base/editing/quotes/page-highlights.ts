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

  function applyHighlights(quotes: readonly EditQuote[]): void {
    if (!page) return;
    const { article, role, pagePath } = page;
    const text = textIndexOf(article);
    painted = quotes.flatMap((quote) => {
      const place = resolveAnchor(quote, text);
      return place ? [{ quote, place }] : [];
    });
    renderHighlights(
      article,
      painted.map(({ place }) => place),
    );
    writeStoredQuotes(
      owner,
      role,
      pagePath,
      painted.map(({ quote }) => quote),
    );
  }
  const quotes = () => painted.map(({ quote }) => quote);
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
      applyHighlights(readStoredQuotes(owner, role, pagePath));
    },
    addHighlight(quote) {
      if (!quotes().some((one) => sameQuote(one, quote))) applyHighlights([...quotes(), quote]);
    },
    removeQuote(quote) {
      const { role, pagePath } = quote;
      const isOther = (one: EditQuote) => !sameQuote(one, quote);
      if (page?.pagePath === pagePath) applyHighlights(quotes().filter(isOther));
      else writeStoredQuotes(owner, role, pagePath, readStoredQuotes(owner, role, pagePath).filter(isOther));
    },
    removeHighlight: (place) =>
      applyHighlights(painted.filter((one) => !overlapsQuote(one.place, place)).map(({ quote }) => quote)),
    isHighlighted: (place) => painted.some((one) => overlapsQuote(one.place, place)),
    dispose: clear,
  };
}
