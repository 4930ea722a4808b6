/** What a name of HTML stands for ("&eacute;", "&copy;"), from the browser's own list of two thousand. Others stay. */
export const namedCharacter = (reference: string): string =>
  new DOMParser().parseFromString(reference, 'text/html').body.textContent || reference;
