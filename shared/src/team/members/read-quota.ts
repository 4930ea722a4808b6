/** Parses a quota field: null if empty, undefined if invalid. */
export function readQuota(text: string): number | null | undefined {
  // Input methods may produce full-width digits.
  const normalized = text.normalize('NFKC').replaceAll(',', '').trim();
  if (!normalized) return null;
  const points = Number(normalized);
  // Larger numbers would lose precision.
  return Number.isSafeInteger(points) && points > 0 ? points : undefined;
}
