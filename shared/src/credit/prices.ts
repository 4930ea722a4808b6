/** Formats an amount in yuan without trailing zeros: "2,133", "299.9". */
export const formatPrice = (amount: number, digits = 2): string =>
  amount.toLocaleString('zh-CN', { maximumFractionDigits: digits });

/** The discounted price in tenths of the original: 39 instead of 58 is "6.8折". 0 if a price is missing. */
export function calculateDiscountZhe(
  original: number | null | undefined,
  price: number | null | undefined,
): number {
  if (!original || !price) return 0;
  // Corrects rounding: 7 of 25 gives 28.000000000000004 percent.
  return Math.ceil((price / original) * 100 - 1e-9) / 10;
}
