import { namedCharacter } from '@/design/values/named-character';

/** Named references that senders use to hide an address from a filter, and the common ones of mail text. */
export const NAMED_ENTITIES: Readonly<Record<string, string>> = {
  colon: ':',
  tab: '\t',
  newline: '\n',
  sol: '/',
  period: '.',
  num: '#',
  semi: ';',
  quest: '?',
  equals: '=',
  plus: '+',
  lpar: '(',
  rpar: ')',
  commat: '@',
  grave: '`',
  graveaccent: '`',
  hat: '^',
  dollar: '$',
  nbsp: ' ',
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  excl: '!',
  percnt: '%',
  lowbar: '_',
  midast: '*',
  vert: '|',
  bsol: '\\',
  tilde: '~',
  lcub: '{',
  rcub: '}',
  lbrack: '[',
  rbrack: ']',
  sect: '§',
  para: '¶',
};

const MAX_CODE_POINT = 0x10ffff;

/**
 * Character references become their characters; unknown and impossible ones stay as written. In one pass, so that an escaped
 * ampersand does not decode what follows it.
 */
export const decodeEntities = (text: string, named = NAMED_ENTITIES): string =>
  text.replace(
    /&(?:#x([\da-f]+)|#(\d+)|([a-z][a-z\d]*));/gi,
    (whole, hex: string | undefined, decimal: string | undefined, name: string | undefined) => {
      if (name !== undefined) {
        const key = name.toLowerCase();
        return Object.hasOwn(named, key) ? (named[key] ?? whole) : namedCharacter(whole);
      }
      const code = hex === undefined ? Number(decimal) : Number.parseInt(hex, 16);
      return code <= MAX_CODE_POINT ? String.fromCodePoint(code) : whole;
    },
  );
