import { normalizeForSearch } from '@/platform/normalize-for-search';

export interface SelectOption {
  value: string;
  label: string;
}

/** The labels of the values, from the first option with that value; custom entries are their own label. */
export function getOptionLabels(options: readonly SelectOption[], values: readonly string[]): string[] {
  const labels = new Map(options.toReversed().map(({ value, label }) => [value, label]));
  return values.map((value) => labels.get(value) ?? value);
}

export function filterOptions(options: readonly SelectOption[], search: string): readonly SelectOption[] {
  const query = normalizeForSearch(search);
  return query
    ? options.filter(({ label, value }) =>
        [label, value].some((text) => normalizeForSearch(text).includes(query)),
      )
    : options;
}
