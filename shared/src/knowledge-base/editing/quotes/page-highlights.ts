import type { EditRole } from '../roles';
import { overlaps, resolveAnchor, type Place } from './anchor';
import { readArticle } from './article-text';
import { isSameQuote } from './draft';
import { clearHighlights, paintHighlights } from './paint';
import type { EditQuote } from './quote';
import { readHighlights, writeHighlights } from './stored';

export interface PageHighlights {
  /** The text that is on screen now; null when the page has none. */
  show: (article: HTMLElement | null, role: EditRole, pagePath: string) => void;
  add: (quote: EditQuote) => void;
  /** Also of another page than the one on screen. */
  remove: (quote: EditQuote) => void;
  /** Takes away everything marked there. */
  clearAt: (place: Place) => void;
  isMarked: (place: Place) => boolean;
  dispose: () => void;
}

/** The passages marked on a page. One that its text no longer has loses its mark for good. */
export function createPageHighlights(owner: string): PageHighlights {
  let page: { article: HTMLElement; role: EditRole; pagePath: string } | null = null;
  /** Where they stand in the text on screen; it may have changed since they were made. */
  let painted: { quote: EditQuote; place: Place }[] = [];

  function paint(quotes: readonly EditQuote[]): void {
    if (!page) return;
    const { article, role, pagePath } = page;
    const text = readArticle(article);
    painted = quotes.flatMap((quote) => {
      const place = resolveAnchor(quote, text);
      return place ? [{ quote, place }] : [];
    });
    paintHighlights(
      article,
      painted.map(({ place }) => place),
    );
    writeHighlights(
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
      paint(readHighlights(owner, role, pagePath));
    },
    add(quote) {
      if (!quotes().some((one) => isSameQuote(one, quote))) paint([...quotes(), quote]);
    },
    remove(quote) {
      const { role, pagePath } = quote;
      const isOther = (one: EditQuote) => !isSameQuote(one, quote);
      if (page?.pagePath === pagePath) paint(quotes().filter(isOther));
      else writeHighlights(owner, role, pagePath, readHighlights(owner, role, pagePath).filter(isOther));
    },
    clearAt: (place) => paint(painted.filter((one) => !overlaps(one.place, place)).map(({ quote }) => quote)),
    isMarked: (place) => painted.some((one) => overlaps(one.place, place)),
    dispose: clear,
  };
}
