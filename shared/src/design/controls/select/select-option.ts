export interface SelectOption {
  value: string;
  label: string;
}

/** The labels of values: that of the first option with the value; a free entry is its own label. */
export function getOptionLabels(options: readonly SelectOption[], values: readonly string[]): string[] {
  const labels = new Map(options.toReversed().map(({ value, label }) => [value, label]));
  return values.map((value) => labels.get(value) ?? value);
}

/** `query` is already trimmed and in lower case. */
export const matchesQuery = (option: SelectOption, query: string): boolean =>
  option.label.toLowerCase().includes(query) || option.value.toLowerCase().includes(query);

export function filterOptions(options: readonly SelectOption[], search: string): readonly SelectOption[] {
  const query = search.trim().toLowerCase();
  return query ? options.filter((option) => matchesQuery(option, query)) : options;
}
