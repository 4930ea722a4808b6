import { sameQuote, type EditQuote } from '../quotes/quote';
import type { SendTicket } from './send-ticket';

/** The text and quotes of a request, as typed by the user. */
export interface EditDraft {
  text: string;
  quotes: readonly EditQuote[];
  /**
   * Sent requests that are back in this text, each in its last state. The service may still carry them out; they leave the text if
   * it does.
   */
  returned?: readonly SendTicket[];
}

/** The user can quote up to this number of passages; a returned request may add its own. */
export const MAX_QUOTES = 3;

export const emptyDraft = (): EditDraft => ({ text: '', quotes: [] });
export const isEmptyDraft = ({ text, quotes }: EditDraft): boolean => !text && !quotes.length;

export const withText = (draft: EditDraft, text: string): EditDraft => ({ ...draft, text });

/** Adds a quote; null if the draft already has the maximum. */
export function appendQuote(draft: EditDraft, quote: EditQuote): EditDraft | null {
  if (draft.quotes.some((existing) => sameQuote(existing, quote))) return draft;
  return draft.quotes.length < MAX_QUOTES ? { ...draft, quotes: [...draft.quotes, quote] } : null;
}
export const withoutQuote = (draft: EditDraft, quote: EditQuote): EditDraft => ({
  ...draft,
  quotes: draft.quotes.filter((existing) => existing !== quote),
});

/** Removes a sent request that starts a line of the draft. What the user has added to it stays. */
export function withoutRequest(draft: EditDraft, request: EditDraft): EditDraft {
  const { text } = draft;
  // The line breaks in front make it match only at the start of a line.
  const start = `\n${text}`.indexOf(`\n${request.text}`);
  const rest = start < 0 ? text : text.slice(0, start) + text.slice(start + request.text.length).trimStart();
  return {
    text: rest,
    returned: (draft.returned ?? []).filter((ticket) => rest.includes(ticket.draft.text)),
    quotes: draft.quotes.filter((quote) => !request.quotes.some((sent) => sameQuote(sent, quote))),
  };
}

/** Adds a failed or suggested request at the start of the draft. */
export function withRequest(draft: EditDraft, { text, quotes, returned = [] }: EditDraft): EditDraft {
  const others = draft.quotes.filter((quote) => !quotes.some((included) => sameQuote(included, quote)));
  // The same suggestion may already be in the draft.
  const isIncluded = `${draft.text}\n`.startsWith(`${text}\n`);
  return {
    text: isIncluded ? draft.text : [text, draft.text].filter((part) => part.trim()).join('\n'),
    quotes: [...quotes, ...others],
    returned: [...returned, ...(draft.returned ?? [])],
  };
}
