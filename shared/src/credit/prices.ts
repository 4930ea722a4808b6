/** In yuan, without zeros that say nothing: "2,133", "299.9". */
export const formatPrice = (amount: number, digits = 2): string =>
  amount.toLocaleString('zh-CN', { maximumFractionDigits: digits });

/** What is left of a price, in tenths: 39 instead of 58 is "6.8折". 0 when one of them is missing. */
export function calculateDiscountZhe(
  original: number | null | undefined,
  price: number | null | undefined,
): number {
  if (!original || !price) return 0;
  // 7 of 25 comes out as 28.000000000000004 hundredths.
  return Math.ceil((price / original) * 100 - 1e-9) / 10;
}
