import { namedCharacter } from '@/design/values/named-character';

/**
 * Entities that are common in mails, including those that disguise addresses such as "javascript&colon;". Other names
 * are decoded by the browser, but only in their exact letter case.
 */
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
 * Decodes HTML entities; unknown and invalid ones stay unchanged. Uses a single pass, so that text after an escaped
 * ampersand is not decoded twice.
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
      // Old mails number some characters as Windows does: &#150; is a dash.
      if (code >= 0x80 && code <= 0x9f) return namedCharacter(whole);
      return code <= MAX_CODE_POINT ? String.fromCodePoint(code) : whole;
    },
  );
