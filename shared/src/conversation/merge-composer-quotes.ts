import type { ComposerQuote } from './types';

export const composerQuoteKey = ({ type, id }: ComposerQuote): string => `${type}:${id}`;

/** Merges quotes without duplicates; a later quote replaces an earlier one with the same key. */
export function mergeComposerQuotes(
  current: readonly ComposerQuote[],
  incoming: readonly ComposerQuote[],
): ComposerQuote[] {
  const quotes = new Map(current.map((quote) => [composerQuoteKey(quote), quote]));
  for (const quote of incoming) quotes.set(composerQuoteKey(quote), quote);
  return [...quotes.values()];
}
