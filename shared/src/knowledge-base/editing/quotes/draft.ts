import { quotedText, type EditDraft, type EditQuote } from './quote';

export const MAX_QUOTES = 3;

export const sameQuote = (a: EditQuote, b: EditQuote): boolean =>
  a.pagePath === b.pagePath &&
  a.startOffset === b.startOffset &&
  a.endOffset === b.endOffset &&
  a.exact === b.exact;

export const isEmptyDraft = ({ text, quotes }: EditDraft): boolean => !text && !quotes.length;

/** Adds a quote; null if the draft already has the maximum. */
export function appendQuote(draft: EditDraft, quote: EditQuote): EditDraft | null {
  if (draft.quotes.some((existing) => sameQuote(existing, quote))) return draft;
  return draft.quotes.length < MAX_QUOTES ? { text: draft.text, quotes: [...draft.quotes, quote] } : null;
}
export const withoutQuote = (draft: EditDraft, quote: EditQuote): EditDraft => ({
  text: draft.text,
  quotes: draft.quotes.filter((existing) => existing !== quote),
});
export const withText = ({ quotes }: EditDraft, text: string): EditDraft => ({
  text,
  quotes,
});

export function sectionLabelOf({ headingText, sectionOrder }: EditQuote): string {
  if (!headingText) return '页面开头';
  return sectionOrder > 0 ? `第 ${sectionOrder} 节「${headingText}」` : `「${headingText}」`;
}

const CHIP_CHARS = 16;
/** The label of a quote above the text field. */
export function quoteChipLabel(quote: EditQuote): string {
  const text = quotedText(quote).replace(/\s+/g, ' ').trim();
  if (!text) return `引用：${sectionLabelOf(quote)}`;
  return `引用 · ${text.slice(0, CHIP_CHARS)}${text.length > CHIP_CHARS ? '…' : ''}`;
}
