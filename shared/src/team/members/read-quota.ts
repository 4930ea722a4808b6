/** Parses a quota field: null if empty, undefined if invalid. */
export function readQuota(text: string): number | null | undefined {
  // Input methods may produce full-width digits.
  const written = text.normalize('NFKC').replaceAll(',', '').trim();
  if (!written) return null;
  const points = Number(written);
  // Larger numbers would lose precision.
  return Number.isSafeInteger(points) && points > 0 ? points : undefined;
}
