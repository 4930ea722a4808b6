const PRODUCT_NAME_MAX = 12;

/** The first characters of a text; one that takes two places in memory counts as one. */
export const truncateChars = (text: string, max: number): string => Array.from(text).slice(0, max).join('');

/** What an audience is called until somebody names it. */
export function deriveAudienceName(
  countries: readonly string[],
  product: string,
  companyTypes: readonly string[],
): string {
  const markets = countries.map((country) => country.trim()).filter(Boolean);
  const name = [
    markets.slice(0, 2).join('、') + (markets.length > 2 ? '等' : ''),
    truncateChars(product.trim(), PRODUCT_NAME_MAX),
  ]
    .filter(Boolean)
    .join(' · ');
  if (!name) return '新客群';
  return companyTypes.includes('供应商') ? `${name} · 供应商` : name;
}
