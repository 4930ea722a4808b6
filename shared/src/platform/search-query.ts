/** Extracts the mail address from "Name <address>" and the domain from a URL; returns other text unchanged. */
export const extractAddressOrDomain = (text: string): string =>
  /<([^\s<>@]+@[^\s<>@]+)>$/.exec(text)?.[1] ??
  /^(?:https?:\/\/(?:www\.)?|www\.)([^\s/?#:]+)/i.exec(text)?.[1] ??
  text;

/**
 * Converts typed text to a search query for the service. Replaces full-width characters of input methods in addresses,
 * such as "acme。com" and "ann＠acme.com", but not between Chinese characters.
 */
export const toSearchQuery = (typed: string | undefined): string | undefined =>
  extractAddressOrDomain(
    (typed ?? '')
      .trim()
      .replaceAll(/(?<=[a-z\d])[。．＠](?=[a-z\d])/gi, (character) => (character === '＠' ? '@' : '.')),
  ) || undefined;
