/** Reads an untrusted value as text; numbers are converted, anything else becomes ''. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : '';

/** Reads an untrusted value as trimmed text; '' if it is no string. */
export const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

export const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null);

/** Reads an untrusted value as number, also from a string; 0 if it is none. */
export function numberOf(value: unknown): number {
  const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0;
  return Number.isFinite(number) ? number : 0;
}

/** Reads an untrusted value as list; empty if it is none. */
export const listOf = <Item>(value: readonly Item[] | null | undefined): readonly Item[] =>
  Array.isArray(value) ? value : [];
