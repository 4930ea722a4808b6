/** Of a sender, as mail programs copy him, the address; of a web address, as browsers copy it, the domain. */
export const askedFor = (text: string): string =>
  /<([^\s<>@]+@[^\s<>@]+)>$/.exec(text)?.[1] ??
  /^(?:https?:\/\/(?:www\.)?|www\.)([^\s/?#:]+)/i.exec(text)?.[1] ??
  text;

/**
 * What the service is asked to look for. It compares addresses sign by sign, and an input method writes "acme。com" and
 * "ann＠acme.com"; between Chinese signs a full stop is one.
 */
export const searchText = (typed: string | undefined): string | undefined =>
  askedFor(
    (typed ?? '')
      .trim()
      .replaceAll(/(?<=[a-z\d])[。．＠](?=[a-z\d])/gi, (sign) => (sign === '＠' ? '@' : '.')),
  ) || undefined;
