import { ARABIC, drawnArabic } from './arabic';
import { systemFont } from './system-font';

/** Removes accents that the standard fonts do not contain. */
const withoutAccent = (sign: string): string =>
  sign >= 'Ā' && sign <= 'ɏ' ? (sign.normalize('NFD')[0] ?? '').replace('ł', 'l').replace('Ł', 'L') : sign;

/** Superscripts and subscripts, which the fonts lack: drawn as small digits, higher or lower. */
const RAISED = '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁽⁾ⁿ';
const LOWERED = '₀₁₂₃₄₅₆₇₈₉';
export const isRaisedOrLowered = (sign: string): boolean => RAISED.includes(sign) || LOWERED.includes(sign);
const SMALL = new RegExp(`([${RAISED}]+|[${LOWERED}]+)`);
const plain = (signs: string): string =>
  Array.from(signs, (sign) => '0123456789+-()n'[RAISED.indexOf(sign)] ?? String(LOWERED.indexOf(sign))).join(
    '',
  );

const hex = (text: string): string => Buffer.from(text, 'latin1').toString('hex');
const small = (signs: string, size: number, rise: number): string =>
  `/F2 ${size * 0.6} Tf ${size * rise} Ts <${hex(plain(signs))}> Tj 0 Ts`;

/** Splits a text at the matches of a pattern, which it captures, and draws them and the rest in different ways. */
const drawParts = (
  text: string,
  pattern: RegExp,
  drawMatch: (match: string) => string,
  drawRest: (rest: string) => string,
): string =>
  text
    .split(pattern)
    .flatMap((part, index) => (part ? (index % 2 ? drawMatch : drawRest)(part) : []))
    .join(' ');

/** Latin text has one byte per character, Chinese is in UTF-16. */
const drawWords = (text: string, size: number): string =>
  drawParts(
    Array.from(text, withoutAccent).join(''),
    /([ -ÿ]+)/,
    (latin) => `/F2 ${size} Tf <${hex(latin)}> Tj`,
    (others) => `/F1 ${size} Tf <${Buffer.from(others, 'utf16le').swap16().toString('hex')}> Tj`,
  );

function drawArabic(words: string, size: number): string {
  const font = systemFont();
  if (!font) return drawWords(words, size);
  const glyphs = Array.from(drawnArabic(words), (letter) =>
    font.glyphOf(letter).toString(16).padStart(4, '0'),
  );
  return `/F3 ${size} Tf <${glyphs.join('')}> Tj`;
}

/** The operators that draw a text with the fonts of the page. */
export const textOperators = (text: string, size: number): string =>
  drawParts(
    text,
    ARABIC,
    (words) => drawArabic(words, size),
    (rest) =>
      drawParts(
        rest,
        SMALL,
        (signs) => small(signs, size, RAISED.includes(signs[0] ?? '') ? 0.35 : -0.15),
        (words) => drawWords(words, size),
      ),
  );
