import { textIndexOf, offsetIn, headingForOffset, type TextIndex } from './article-text';
import type { EditQuote } from './quote';

export const MAX_QUOTE_CHARS = 2000;
const ANCHOR_CONTEXT_CHARS = 32;

/** What can be found again when the page has another text. */
export type EditAnchor = Omit<EditQuote, 'role' | 'pagePath'>;
export type Place = Pick<EditAnchor, 'startOffset' | 'endOffset'>;

const withoutBlanks = (text: string): string => text.replace(/\s/g, '');

/** What is selected in the article: nothing when it is blank, too long, or runs on outside. */
export function captureSelection(article: HTMLElement, selection: Selection | null): EditAnchor | null {
  if (!selection || selection.isCollapsed || !selection.rangeCount) return null;
  const range = selection.getRangeAt(0);
  if (!range.intersectsNode(article)) return null;
  // A triple click ends at the beginning of the next element, which may be outside.
  const from = offsetIn(article, range.startContainer, range.startOffset);
  const to = offsetIn(article, range.endContainer, range.endOffset);
  const page = textIndexOf(article);
  const selected = page.text.slice(from, to);
  const exact = selected.trim();
  if (!exact || exact.length > MAX_QUOTE_CHARS || exact !== range.toString().trim()) return null;

  // Browsers tell a selection's text as it is drawn, and may leave out or change some of it.
  const lines = selection.toString().trim();
  const startOffset = from + selected.indexOf(exact);
  const endOffset = startOffset + exact.length;
  const section = headingForOffset(page, startOffset);
  return {
    exact,
    ...(lines !== exact && withoutBlanks(lines) === withoutBlanks(exact) ? { lines } : {}),
    prefix: page.text.slice(Math.max(0, startOffset - ANCHOR_CONTEXT_CHARS), startOffset),
    suffix: page.text.slice(endOffset, endOffset + ANCHOR_CONTEXT_CHARS),
    headingId: section?.id ?? null,
    headingText: section?.text ?? null,
    sectionOrder: section?.order ?? 0,
    startOffset,
    endOffset,
  };
}

/** Below this, one of several equal passages cannot be told from the others. */
const SURE = 4;

function scoreOf(quote: EditAnchor, page: TextIndex, start: number): number {
  const { text } = page;
  const { prefix, suffix } = quote;
  const end = start + quote.exact.length;
  const moved = Math.abs(start - quote.startOffset);
  let score = moved === 0 ? 2 : moved < 200 ? 1 : 0;
  if (quote.headingText && headingForOffset(page, start)?.text === quote.headingText) score += SURE;
  if (prefix && text.slice(Math.max(0, start - prefix.length), start) === prefix) score += 2;
  if (suffix && text.slice(end, end + suffix.length) === suffix) score += 2;
  return score;
}

/** Where a passage stands now. Of several equal ones the one that clearly fits best, else none. */
export function resolveAnchor(quote: EditAnchor, page: TextIndex): Place | null {
  const { exact } = quote;
  if (!exact) return null;
  const found: { start: number; score: number }[] = [];
  for (let at = page.text.indexOf(exact); at >= 0; at = page.text.indexOf(exact, at + exact.length))
    found.push({ start: at, score: scoreOf(quote, page, at) });
  const [best, second] = found.toSorted((a, b) => b.score - a.score);
  if (!best || (second && (best.score < SURE || best.score === second.score))) return null;
  return { startOffset: best.start, endOffset: best.start + exact.length };
}

/** Passages that only touch do not. */
export const overlapsQuote = (a: Place, b: Place): boolean =>
  Math.max(a.startOffset, b.startOffset) < Math.min(a.endOffset, b.endOffset);
