const RAISED_DIGITS = { sup: '⁰¹²³⁴⁵⁶⁷⁸⁹', sub: '₀₁₂₃₄₅₆₇₈₉' } as const;

/**
 * Replaces digits in `<sup>` and `<sub>` by Unicode characters, as these elements are not pasted: "10⁶" would become
 * 106.
 */
export function replaceRaisedDigits(body: HTMLElement): void {
  for (const raised of body.querySelectorAll<HTMLElement>('sup,sub')) {
    const digits = RAISED_DIGITS[raised.localName as keyof typeof RAISED_DIGITS];
    if (/^\d+$/.test(raised.textContent))
      raised.replaceWith(raised.textContent.replace(/\d/g, (digit) => digits[Number(digit)] ?? digit));
  }
}
