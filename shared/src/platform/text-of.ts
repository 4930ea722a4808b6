/** Fields of outside records are read as text: a number is written out, anything else counts as absent. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : '';

/** What somebody has written, without blanks around it; anything but a text counts as absent. */
export const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

export const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null);

/** A number, also one written as text; anything else is 0. */
export function numberOf(value: unknown): number {
  const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0;
  return Number.isFinite(number) ? number : 0;
}

/** A list that may be missing, or something else altogether. */
export const listOf = <Item>(value: readonly Item[] | null | undefined): readonly Item[] =>
  Array.isArray(value) ? value : [];
