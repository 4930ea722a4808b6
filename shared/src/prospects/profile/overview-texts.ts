import type { ProspectCompany } from '../data/company';
import { countryFlagNameMap } from '../data/country-names';

const SOCIAL_FIELDS = ['facebook', 'linkedin', 'twitter', 'instagram', 'crunchbase', 'whatsapp'] as const;

const isHttpUrlString = (text: string): boolean => /^https?:\/\//i.test(text.trim());

/** Returns "-" for missing values: the overview has the same lines for every company. */
export const orDash = (text: string | null | undefined): string => text?.trim() || '-';

/** Trims texts and leaves out empty ones. */
export const textsOf = (texts: readonly string[] | null | undefined): string[] =>
  texts?.map((text) => text.trim()).filter(Boolean) ?? [];

export const countryName = (country_code: string | null | undefined): string =>
  countryFlagNameMap[country_code?.trim().toLowerCase() ?? ''] ?? (country_code?.trim() ? country_code : '-');

/** Splits a company's social accounts into links and plain names. */
export function socialEntries(company: ProspectCompany) {
  const entries = SOCIAL_FIELDS.map((label) => ({ label, text: company[label]?.trim() ?? '' })).filter(
    ({ text }) => text,
  );
  return {
    links: entries.filter(({ text }) => isHttpUrlString(text)),
    plain: entries.filter(({ text }) => !isHttpUrlString(text)),
  };
}
