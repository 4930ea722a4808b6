import { offsetIn, textIndexOf, headingForOffset, type TextIndex, type TextRange } from './article-text';
import type { EditAnchor } from './quote';

export const MAX_QUOTE_CHARS = 2000;
const ANCHOR_CONTEXT_CHARS = 32;

const withoutWhitespace = (text: string): string => text.replace(/\s/g, '');

/** Reads the selection in the article; null if it is empty, too long or extends beyond the article. */
export function captureSelection(article: HTMLElement, selection: Selection | null): EditAnchor | null {
  if (!selection || selection.isCollapsed || !selection.rangeCount) return null;
  const range = selection.getRangeAt(0);
  if (!range.intersectsNode(article)) return null;
  const from = offsetIn(article, range.startContainer, range.startOffset);
  const to = offsetIn(article, range.endContainer, range.endOffset);
  const page = textIndexOf(article);
  const selected = page.text.slice(from, to);
  const exact = selected.trim();
  // Compares texts, not positions: a triple click ends the selection at the start of the next element, which may be outside.
  const extendsBeyondArticle = exact !== range.toString().trim();
  if (!exact || exact.length > MAX_QUOTE_CHARS || extendsBeyondArticle) return null;

  // Unlike the text content, `toString` of the selection contains line breaks. It is ignored if it differs otherwise.
  const lines = selection.toString().trim();
  const startOffset = from + selected.indexOf(exact);
  const endOffset = startOffset + exact.length;
  const section = headingForOffset(page, startOffset);
  return {
    exact,
    ...(lines !== exact && withoutWhitespace(lines) === withoutWhitespace(exact) ? { lines } : {}),
    prefix: page.text.slice(Math.max(0, startOffset - ANCHOR_CONTEXT_CHARS), startOffset),
    suffix: page.text.slice(endOffset, endOffset + ANCHOR_CONTEXT_CHARS),
    headingText: section?.heading ?? null,
    sectionOrder: section?.order ?? 0,
    startOffset,
    endOffset,
  };
}

/** Minimum score to choose between several equal passages. The same heading is enough. */
const MIN_SCORE = 4;

function scoreOf(quote: EditAnchor, page: TextIndex, start: number): number {
  const { text } = page;
  const { prefix, suffix } = quote;
  const end = start + quote.exact.length;
  const distance = Math.abs(start - quote.startOffset);
  let score = distance === 0 ? 2 : distance < 200 ? 1 : 0;
  if (quote.headingText && headingForOffset(page, start)?.heading === quote.headingText) score += MIN_SCORE;
  if (prefix && text.slice(Math.max(0, start - prefix.length), start) === prefix) score += 2;
  if (suffix && text.slice(end, end + suffix.length) === suffix) score += 2;
  return score;
}

/** Finds a quote in the current text. With several matches, returns the clearly best one, else null. */
export function resolveAnchor(quote: EditAnchor, page: TextIndex): TextRange | null {
  const { exact } = quote;
  if (!exact) return null;
  const found: { start: number; score: number }[] = [];
  for (
    let position = page.text.indexOf(exact);
    position >= 0;
    position = page.text.indexOf(exact, position + exact.length)
  )
    found.push({ start: position, score: scoreOf(quote, page, position) });
  const [best, second] = found.toSorted((a, b) => b.score - a.score);
  if (!best || (second && (best.score < MIN_SCORE || best.score === second.score))) return null;
  return { startOffset: best.start, endOffset: best.start + exact.length };
}
