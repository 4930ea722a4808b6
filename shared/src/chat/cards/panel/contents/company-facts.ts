import type { ProspectCompany } from '@/prospects/data/company';

let regions: Intl.DisplayNames | undefined;

/** The country in Chinese, or its code where nobody knows it. */
function countryName(code: string | null | undefined): string {
  if (!code) return '';
  try {
    regions ??= new Intl.DisplayNames(['zh-CN'], { type: 'region' });
    return regions.of(code.toUpperCase()) ?? code;
  } catch {
    return code;
  }
}

/** "Hamburg, 德国" already names the country; then it is not said twice. */
export function placeOf({ country_code, location }: ProspectCompany): string {
  const country = countryName(country_code);
  const place = location?.trim() ?? '';
  if (!country || place.includes(country)) return place || country;
  return place ? `${place} · ${country}` : country;
}

export const nameOf = (company: ProspectCompany): string =>
  company.display_name?.trim() || company.domain?.trim() || `Company ${company.id}`;

/** What is known of the people there, in a few words. */
export function contactsInShort({ key_contact, email_addresses }: ProspectCompany): string {
  const people = Array.isArray(key_contact) ? key_contact : [];
  const [first] = people;
  if (!first) return email_addresses?.length ? '仅公司邮箱' : '暂无联系人';
  const name = [first.name, first.title].filter(Boolean).join(' · ');
  return people.length > 1 ? `${name} 等 ${people.length} 人` : name;
}

export const matches = (company: ProspectCompany, wanted: string): boolean =>
  [nameOf(company), company.domain, placeOf(company), company.industry].some((text) =>
    text?.toLowerCase().includes(wanted),
  );

/** Whether it buys, and how much: the first thing to know of a buyer. */
export function tradeInShort({ trade_presence }: ProspectCompany): string {
  const total = trade_presence?.[0]?.total;
  return total ? `近一年进口 ${total} 票` : '';
}
