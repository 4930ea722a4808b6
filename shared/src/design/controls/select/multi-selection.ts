/** Changes to the ordered list of chosen texts. New ones go to the end, so the order of choosing is kept. */
export const removeValue = (values: readonly string[], value: string): string[] =>
  values.filter((item) => item !== value);

export const toggleValue = (values: readonly string[], value: string): string[] =>
  values.includes(value) ? removeValue(values, value) : [...values, value];

export function areAllChosen(values: readonly string[], listed: readonly string[]): boolean {
  const chosen = new Set(values);
  return listed.length > 0 && listed.every((value) => chosen.has(value));
}

/** "Select all" over the rows that the search leaves; what it hides stays as it is. */
export function toggleAll(values: readonly string[], listed: readonly string[]): string[] {
  if (!areAllChosen(values, listed)) return [...new Set([...values, ...listed])];
  const dropped = new Set(listed);
  return values.filter((value) => !dropped.has(value));
}

/** The list with a typed entry added, or none when there is nothing to add. */
export function addFreeEntry(values: readonly string[], draft: string): string[] | null {
  const entry = draft.trim();
  return entry && !values.includes(entry) ? [...values, entry] : null;
}
