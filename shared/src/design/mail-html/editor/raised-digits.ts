const SIGNS = { sup: '⁰¹²³⁴⁵⁶⁷⁸⁹', sub: '₀₁₂₃₄₅₆₇₈₉' } as const;

/** The engine has no raised digits: "10⁶ pieces" would become 106. Each has a sign of its own, which every font knows. */
export const digitsAsSigns = (html: string): string =>
  html.replace(/<(sup|sub)\b[^>]*>(\d+)<\/\1>/gi, (_, place: string, digits: string) =>
    digits.replace(
      /\d/g,
      (digit) => SIGNS[place.toLowerCase() as keyof typeof SIGNS][Number(digit)] ?? digit,
    ),
  );
