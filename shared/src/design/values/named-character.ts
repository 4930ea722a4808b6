/** Decodes an HTML entity ("&eacute;", "&copy;") with the browser's parser; returns unknown ones unchanged. */
export const namedCharacter = (reference: string): string =>
  new DOMParser().parseFromString(reference, 'text/html').body.textContent || reference;
