export interface SelectOption {
  value: string;
  label: string;
}

/** The label of the first option with this value; a free entry is its own label. */
export const getOptionLabel = (options: readonly SelectOption[], value: string): string =>
  options.find((option) => option.value === value)?.label ?? value;

/** `query` is already trimmed and in lower case. */
export const matchesQuery = (option: SelectOption, query: string): boolean =>
  option.label.toLowerCase().includes(query) || option.value.toLowerCase().includes(query);

export function filterOptions(options: readonly SelectOption[], search: string): readonly SelectOption[] {
  const query = search.trim().toLowerCase();
  return query ? options.filter((option) => matchesQuery(option, query)) : options;
}
