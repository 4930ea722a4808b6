import { onceFor } from '@/platform/once-for';
import { extractAddress } from '@/platform/search-query';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import { runWhenIdle } from '@/platform/run-when-idle';
import type { ProspectCompany } from '../data/company';
import { getCountryDisplayName } from '../data/countries';
import { normalizeCompanyKeyContactList } from '../data/key-contact';
import { dialledDigits } from '../rules/phone';

/** Stands between a company's texts, so that no search finds the end of one with the beginning of the next. */
const BETWEEN = '\u0000';

/** Joined first: one pass over all of it takes half the time of one over each. */
const textOfCompany = (company: ProspectCompany): string =>
  normalizeForSearch(
    [
      company.display_name,
      company.domain,
      company.industry,
      company.location,
      company.phone,
      company.country_code,
      getCountryDisplayName(company.country_code),
      ...(company.key_words ?? []),
      ...(company.tags ?? []).map(({ name }) => name),
      ...normalizeCompanyKeyContactList(company.key_contact).flatMap(({ name, email }) => [name, email]),
    ].join(BETWEEN),
  );

/** Written once for each record: a company that changes is another record. */
const writtenText = onceFor(textOfCompany);

const AT_ONCE = 200;

/**
 * Writes the texts while the page has nothing to do: those of thousands would hold up the first letter that is typed.
 */
export function prepareTextSearch(companies: readonly ProspectCompany[]): () => void {
  let written = 0;
  let cancel = runWhenIdle(function writeSome() {
    companies.slice(written, (written += AT_ONCE)).forEach((company) => void writtenText(company));
    if (written < companies.length) cancel = runWhenIdle(writeSome);
  });
  return () => cancel();
}

type Test = (company: ProspectCompany) => boolean;

const includes =
  (wanted: string): Test =>
  (company) =>
    writtenText(company).includes(wanted);

/** Within the country a number begins with 0: "040 123" is "+49 40 123", too. */
const digitsOf = (phone: string | null | undefined): string => dialledDigits(phone ?? '').replace(/^0+/, '');
const SHORTEST = 7;
const numbersOf = onceFor((company: ProspectCompany): string[] =>
  [company, ...normalizeCompanyKeyContactList(company.key_contact)]
    .flatMap(({ phone, whatsapp }) => [phone, whatsapp])
    .map(digitsOf),
);

const PHONE = /^\+?[\d\s()./-]{6,}$/;
/** Somebody calls or writes: the number may be written otherwise here, and the address that of a colleague. */
function sender(wanted: string): Test | null {
  const digits = PHONE.test(wanted) ? digitsOf(wanted) : '';
  if (digits.length >= 5)
    return (company) =>
      numbersOf(company).some(
        // A telephone shows the country's code, which lists of the country's own customers leave out.
        (number) => number.includes(digits) || (number.length >= SHORTEST && digits.endsWith(number)),
      );
  const [, domain] = /^[^\s@]+@([^\s@]+\.[^\s@]+)$/.exec(wanted) ?? [];
  if (!domain) return null;
  return ({ domain: own, email_addresses: general }) =>
    normalizeForSearch(own).replace(/^www\./, '') === domain ||
    !!general?.map(normalizeForSearch).includes(wanted);
}

/** The companies in which a text occurs; the very same list for an empty one. */
export function applyProspectTextSearch<Companies extends readonly ProspectCompany[]>(
  companies: Companies,
  query: string,
): Companies | ProspectCompany[] {
  const wanted = extractAddress(normalizeForSearch(query));
  if (!wanted) return companies;
  const [isWritten, isFrom] = [includes(wanted), sender(wanted)];
  return companies.filter((company) => isWritten(company) || isFrom?.(company));
}
