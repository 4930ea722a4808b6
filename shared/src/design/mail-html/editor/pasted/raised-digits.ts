import { styleOf } from '../style';

const PLAIN = '0123456789+-−';
const RAISED: Readonly<Record<string, string>> = { super: '⁰¹²³⁴⁵⁶⁷⁸⁹⁺⁻⁻', sub: '₀₁₂₃₄₅₆₇₈₉₊₋₋' };
const NUMBER = /^\s*[+−-]?\d+(?:[.,]\d+)*\s*$/;

/**
 * Replaces raised and lowered numbers by Unicode characters, as their formatting is not pasted: "10⁶" would become 106.
 * Google Docs writes them as a style.
 */
export function replaceRaisedDigits(body: HTMLElement): void {
  for (const element of body.querySelectorAll('sup,sub,span[style*="vertical-align" i]')) {
    const position = element.localName === 'sup' ? 'super' : element.localName;
    const characters = RAISED[position] ?? RAISED[styleOf(element).get('vertical-align') ?? ''];
    if (characters && NUMBER.test(element.textContent))
      element.replaceWith(
        element.textContent.replace(/\S/g, (character) => characters[PLAIN.indexOf(character)] ?? character),
      );
  }
}
