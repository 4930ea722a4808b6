import type { ComposerQuote } from './types';

export const composerQuoteKey = ({ type, id }: ComposerQuote): string => `${type}:${id}`;

/** Each quote stands once: a later one takes the place of its earlier version. */
export function mergeComposerQuotes(
  current: readonly ComposerQuote[],
  incoming: readonly ComposerQuote[],
): ComposerQuote[] {
  const quotes = new Map(current.map((quote) => [composerQuoteKey(quote), quote]));
  for (const quote of incoming) quotes.set(composerQuoteKey(quote), quote);
  return [...quotes.values()];
}
