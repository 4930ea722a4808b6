import { sameQuote, type EditQuote } from '../quotes/quote';

/** The text and quotes of a request, as typed by the user. */
export interface EditDraft {
  text: string;
  quotes: readonly EditQuote[];
}

export const MAX_QUOTES = 3;

export const emptyDraft = (): EditDraft => ({ text: '', quotes: [] });
export const isEmptyDraft = ({ text, quotes }: EditDraft): boolean => !text && !quotes.length;

export const withText = ({ quotes }: EditDraft, text: string): EditDraft => ({ text, quotes });

/** Adds a quote; null if the draft already has the maximum. */
export function appendQuote(draft: EditDraft, quote: EditQuote): EditDraft | null {
  if (draft.quotes.some((existing) => sameQuote(existing, quote))) return draft;
  return draft.quotes.length < MAX_QUOTES ? { text: draft.text, quotes: [...draft.quotes, quote] } : null;
}
export const withoutQuote = (draft: EditDraft, quote: EditQuote): EditDraft => ({
  text: draft.text,
  quotes: draft.quotes.filter((existing) => existing !== quote),
});

/** Removes a sent request from the draft, which may have changed since. A text that does not start with it stays. */
export function withoutRequest(draft: EditDraft, request: EditDraft): EditDraft {
  const startsWithRequest = draft.text.startsWith(request.text);
  return {
    text: startsWithRequest ? draft.text.slice(request.text.length).trimStart() : draft.text,
    quotes: draft.quotes.filter((quote) => !request.quotes.some((sent) => sameQuote(sent, quote))),
  };
}

/** Adds a failed or suggested request at the start of the draft. */
export function withRequest(draft: EditDraft, { text, quotes }: EditDraft): EditDraft {
  const others = draft.quotes.filter((quote) => !quotes.some((included) => sameQuote(included, quote)));
  // The same suggestion may already be in the draft.
  const isIncluded = `${draft.text}\n`.startsWith(`${text}\n`);
  return {
    text: isIncluded ? draft.text : [text, draft.text].filter((part) => part.trim()).join('\n'),
    quotes: [...quotes, ...others],
  };
}
