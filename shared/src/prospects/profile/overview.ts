import type { ProspectCompany } from '../data/company';
import { countryFlagNameMap } from '../data/countries';

const SOCIAL_FIELDS = ['facebook', 'linkedin', 'twitter', 'instagram', 'crunchbase', 'whatsapp'] as const;

export const isHttpUrlString = (text: string): boolean => /^https?:\/\//i.test(text.trim());

/** "-" where nothing is known: the overview has the same lines for every company. */
export const orDash = (text: string | null | undefined): string => text?.trim() || '-';

/** Without blanks and empty ones. */
export const textsOf = (texts: readonly string[] | null | undefined): string[] =>
  texts?.map((text) => text.trim()).filter(Boolean) ?? [];

export const countryName = (country_code: string | null | undefined): string =>
  countryFlagNameMap[country_code?.trim().toLowerCase() ?? ''] ?? (country_code?.trim() ? country_code : '-');

/** Where else a company can be found: addresses to open, and names that are none. */
export function socialEntries(company: ProspectCompany) {
  const entries = SOCIAL_FIELDS.map((label) => ({ label, text: company[label]?.trim() ?? '' })).filter(
    ({ text }) => text,
  );
  return {
    links: entries.filter(({ text }) => isHttpUrlString(text)),
    plain: entries.filter(({ text }) => !isHttpUrlString(text)),
  };
}
