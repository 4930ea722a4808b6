const SIGNS = { sup: '⁰¹²³⁴⁵⁶⁷⁸⁹', sub: '₀₁₂₃₄₅₆₇₈₉' } as const;

/** Pasted text brings no raised digits: "10⁶ pieces" would become 106. Each has a sign of its own, which every font knows. */
export function digitsAsSigns(body: HTMLElement): void {
  for (const raised of body.querySelectorAll<HTMLElement>('sup,sub')) {
    const signs = SIGNS[raised.localName as keyof typeof SIGNS];
    if (/^\d+$/.test(raised.textContent))
      raised.replaceWith(raised.textContent.replace(/\d/g, (digit) => signs[Number(digit)] ?? digit));
  }
}
