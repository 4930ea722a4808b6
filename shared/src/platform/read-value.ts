/** Reads an untrusted value as text; numbers are converted, anything else becomes ''. */
export const textOrEmpty = (value: unknown): string =>
  typeof value === 'string' ? value : typeof value === 'number' ? String(value) : '';

/** Reads an untrusted value as trimmed text; '' if it is not a string. */
export const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

export const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null);

/** Reads an untrusted value as a number, also from a string; 0 if it is not a number. */
export function numberOrZero(value: unknown): number {
  const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0;
  return Number.isFinite(number) ? number : 0;
}

/** Reads an untrusted value as a list; empty if it is not a list. */
export const listOrEmpty = <Item>(value: readonly Item[] | null | undefined): readonly Item[] =>
  Array.isArray(value) ? value : [];
