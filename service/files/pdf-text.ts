const LETTERS_OF_HELVETICA = /([ -ÿ]+)/;

/** The text with characters that the fonts contain: without accents beyond Western European ones, and with "10^6" for "10⁶". */
export const withKnownCharacters = (text: string): string =>
  text
    .replaceAll(/[⁰¹²³⁴-ⁿ]+/g, (raised) => `^${raised.normalize('NFKC')}`)
    .replaceAll(/[₀-₉]/g, (lowered) => lowered.normalize('NFKC'))
    .replaceAll(/[Ā-ɏ]/g, (letter) => ({ ł: 'l', Ł: 'L' })[letter] ?? letter.normalize('NFD')[0] ?? '');

/** The operators that draw a text. Latin text has one byte for each character, Chinese is in UTF-16. */
export const textOperators = (text: string, size: number): string =>
  text
    .split(LETTERS_OF_HELVETICA)
    .flatMap((part, index) => {
      if (!part) return [];
      return index % 2
        ? `/F2 ${size} Tf <${Buffer.from(part, 'latin1').toString('hex')}> Tj`
        : `/F1 ${size} Tf <${Buffer.from(part, 'utf16le').swap16().toString('hex')}> Tj`;
    })
    .join(' ');
