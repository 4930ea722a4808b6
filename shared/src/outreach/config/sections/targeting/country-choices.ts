import {
  chinese,
  countryFlagNameMap,
  getCountryDisplayName,
  type FilterOption,
} from '@/prospects/data/countries';

/** Countries in the order of their names. */
export const countryChoices = (codes: Iterable<string>): FilterOption[] =>
  [...new Set([...codes].map((code) => code.toLowerCase()))]
    .map((value) => ({ value, label: getCountryDisplayName(value) }))
    .toSorted((a, b) => chinese.compare(a.label, b.label));

let all: FilterOption[] | undefined;
export const allCountryChoices = (): FilterOption[] =>
  (all ??= countryChoices(Object.keys(countryFlagNameMap)));

/** "德国" and "DE" as the code that is stored; what names no country stays as it is. */
export function toCountryCode(text: string): string {
  const name = text.trim();
  return allCountryChoices().find(({ label }) => label === name)?.value ?? name.toLowerCase();
}
