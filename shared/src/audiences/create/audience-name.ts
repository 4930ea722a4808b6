const PRODUCT_NAME_MAX = 12;

/** Truncates a text without splitting characters that are stored as two code units. */
const truncateChars = (text: string, max: number): string => Array.from(text).slice(0, max).join('');

/** The default name of an audience, derived from its conditions. */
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
