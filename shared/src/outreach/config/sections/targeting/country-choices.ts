import { countryChoices, type FilterOption } from '@/prospects/data/countries';
import { countryFlagNameMap } from '@/prospects/data/country-names';

let cachedChoices: FilterOption[] | undefined;
export const allCountryChoices = (): FilterOption[] =>
  (cachedChoices ??= countryChoices(Object.keys(countryFlagNameMap)));

/** Converts a country's name or code ("德国", "DE") into the stored code; unknown names are only lower-cased. */
export function toCountryCode(text: string): string {
  const name = text.trim();
  return allCountryChoices().find(({ label }) => label === name)?.value ?? name.toLowerCase();
}
