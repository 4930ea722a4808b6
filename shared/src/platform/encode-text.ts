/**
 * Encodes a text of the service for an address. `encodeURIComponent` alone throws if the text was shortened in the middle
 * of an emoji.
 */
export const encodeText = (text: string): string =>
  encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD'));
