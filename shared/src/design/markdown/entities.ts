import { namedCharacter } from '@/design/values/named-character';

const NAMED: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: '\u00A0',
  ensp: '\u2002',
  emsp: '\u2003',
  copy: '©',
  reg: '®',
  trade: '™',
  hellip: '…',
  mdash: '—',
  ndash: '–',
  middot: '·',
  bull: '•',
  times: '×',
  divide: '÷',
  plusmn: '±',
  deg: '°',
  le: '≤',
  ge: '≥',
  ne: '≠',
  larr: '←',
  rarr: '→',
  uarr: '↑',
  darr: '↓',
  euro: '€',
  pound: '£',
  yen: '¥',
  cent: '¢',
  ldquo: '“',
  rdquo: '”',
  lsquo: '‘',
  rsquo: '’',
  laquo: '«',
  raquo: '»',
};
const REFERENCE = /&(?:#(\d{1,7})|#[xX]([\da-fA-F]{1,6})|([a-zA-Z]{2,8}));/g;

function character(code: number): string {
  const printable = code > 0 && code <= 0x10ffff && (code < 0xd800 || code > 0xdfff);
  return printable ? String.fromCodePoint(code) : '\uFFFD';
}

/** Decodes HTML character references ("&amp;", "&#8364;"); unknown ones stay unchanged. */
export const decodeMarkdownEntities = (text: string): string =>
  text.includes('&')
    ? text.replace(REFERENCE, (reference, decimal?: string, hex?: string, name?: string) => {
        if (decimal) return character(Number.parseInt(decimal, 10));
        if (hex) return character(Number.parseInt(hex, 16));
        if (!name) return reference;
        return Object.hasOwn(NAMED, name) ? (NAMED[name] ?? reference) : namedCharacter(reference);
      })
    : text;
