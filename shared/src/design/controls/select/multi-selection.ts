/** Helpers for the list of selected values, which is kept in order of selection. */
export const removeValue = (values: readonly string[], value: string): string[] =>
  values.filter((item) => item !== value);

export const toggleValue = (values: readonly string[], value: string): string[] =>
  values.includes(value) ? removeValue(values, value) : [...values, value];

export function includesAll(values: readonly string[], listed: readonly string[]): boolean {
  const selected = new Set(values);
  return listed.length > 0 && listed.every((value) => selected.has(value));
}

/** Selects or deselects all listed options; values hidden by the search stay unchanged. */
export function toggleAll(values: readonly string[], listed: readonly string[]): string[] {
  if (!includesAll(values, listed)) return [...new Set([...values, ...listed])];
  const removed = new Set(listed);
  return values.filter((value) => !removed.has(value));
}

/** Adds a typed entry; returns null if it is blank or already selected. */
export function addCustomEntry(values: readonly string[], draft: string): string[] | null {
  const entry = draft.trim();
  return entry && !values.includes(entry) ? [...values, entry] : null;
}
