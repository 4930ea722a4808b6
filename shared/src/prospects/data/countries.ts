import { getEnvVar } from '@/core/settings';
import type { ProspectCompany } from './company';
import { countryFlagNameMap } from './country-names';

export interface FilterOption {
  value: string;
  label: string;
}

/** Flag image URLs by lower-case code. */
const FLAGS = `${getEnvVar('FLAG_IMAGE_URL', '')}/w160/`;
export const countryFlagMap: Readonly<Record<string, string>> = Object.fromEntries(
  Object.keys(countryFlagNameMap).map((code) => [code, `${FLAGS}${code}.png`]),
);

/** Returns the Chinese name, or the upper-case code if unknown. */
export function getCountryDisplayName(country_code: string | null | undefined): string {
  const code = country_code?.trim().toLowerCase() ?? '';
  return countryFlagNameMap[code] ?? code.toUpperCase();
}

const REGIONAL_A = 0x1f1e6;

/** Returns the flag emoji, or an empty text for anything but two letters. */
export function countryCodeToEmoji(country_code: string): string {
  const code = country_code.trim().toUpperCase();
  if (!/^[A-Z]{2}$/.test(code)) return '';
  return String.fromCodePoint(...[0, 1].map((index) => REGIONAL_A + code.charCodeAt(index) - 65));
}

export const chineseCollator = new Intl.Collator('zh-Hans-CN');

/** Options for these codes, sorted by Chinese name. */
export const countryChoices = (codes: Iterable<string>): FilterOption[] =>
  [...new Set([...codes].map((code) => code.toLowerCase()))]
    .map((value) => ({ value, label: getCountryDisplayName(value) }))
    .toSorted((a, b) => chineseCollator.compare(a.label, b.label));

/** Options for the countries of these companies. */
export const collectCountryOptions = (
  companies: readonly Pick<ProspectCompany, 'country_code'>[],
): FilterOption[] =>
  countryChoices(
    companies.map(({ country_code }) => country_code?.trim() ?? '').filter((code) => code.length === 2),
  );
