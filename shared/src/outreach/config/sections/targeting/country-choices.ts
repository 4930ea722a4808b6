import { countryChoices, countryFlagNameMap, type FilterOption } from '@/prospects/data/countries';

let all: FilterOption[] | undefined;
export const allCountryChoices = (): FilterOption[] =>
  (all ??= countryChoices(Object.keys(countryFlagNameMap)));

/** "德国" and "DE" as the code that is stored; what names no country stays as it is. */
export function toCountryCode(text: string): string {
  const name = text.trim();
  return allCountryChoices().find(({ label }) => label === name)?.value ?? name.toLowerCase();
}
