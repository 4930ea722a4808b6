/** The points in a quota field: none for an empty one, nothing for what is no quota. */
export function readQuota(text: string): number | null | undefined {
  // Input methods write digits of their own.
  const written = text.normalize('NFKC').replaceAll(',', '').trim();
  if (!written) return null;
  const points = Number(written);
  // Beyond that a number is no longer the one that was typed.
  return Number.isSafeInteger(points) && points > 0 ? points : undefined;
}
