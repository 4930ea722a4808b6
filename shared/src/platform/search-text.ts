/**
 * What the service is asked to look for. It compares addresses sign by sign, and an input method writes "acme。com" and
 * "ann＠acme.com"; between Chinese signs a full stop is one.
 */
export const searchText = (typed: string | undefined): string | undefined =>
  typed?.trim().replaceAll(/(?<=[a-z\d])[。．＠](?=[a-z\d])/gi, (sign) => (sign === '＠' ? '@' : '.')) ||
  undefined;
