import { onceFor } from '@/platform/once-for';
import { extractAddressOrDomain } from '@/platform/search-query';
import { normalizeForSearch } from '@/platform/normalize-for-search';
import { runWhenIdle } from '@/platform/run-when-idle';
import type { ProspectCompany } from '../data/company';
import { getCountryDisplayName } from '../data/countries';
import { normalizeCompanyKeyContactList } from '../data/key-contact';
import { dialledDigits } from '../rules/phone';

/** Separates a company's fields, so that no match spans two of them. */
const SEPARATOR = '\u0000';

/** Normalizes the joined text, which takes half the time of normalizing each field. */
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
    ].join(SEPARATOR),
  );

/** Cached per record. */
const searchText = onceFor(textOfCompany);

const BATCH_SIZE = 200;

/**
 * Builds the search texts in idle time: for thousands of companies it would delay the first typed letter. Returns the
 * function to cancel it.
 */
export function prepareTextSearch(companies: readonly ProspectCompany[]): () => void {
  let built = 0;
  let cancel = runWhenIdle(function buildSome() {
    for (const company of companies.slice(built, built + BATCH_SIZE)) searchText(company);
    built += BATCH_SIZE;
    if (built < companies.length) cancel = runWhenIdle(buildSome);
  });
  return () => cancel();
}

type Test = (company: ProspectCompany) => boolean;

const includes =
  (text: string): Test =>
  (company) =>
    searchText(company).includes(text);

/** Removes leading zeros: "040 123" also matches "+49 40 123". */
const digitsOf = (phone: string | null | undefined): string => dialledDigits(phone ?? '').replace(/^0+/, '');
const numbersOf = onceFor((company: ProspectCompany): string[] =>
  [company, ...normalizeCompanyKeyContactList(company.key_contact)]
    .flatMap(({ phone, whatsapp }) => [phone, whatsapp])
    .map(digitsOf),
);

const PHONE = /^\+?[\d\s()./-]{6,}$/;
const MIN_SEARCHED_DIGITS = 5;
/** Shorter stored numbers, such as extensions, would match the end of many callers' numbers. */
const MIN_STORED_DIGITS = 7;
/** Finds the company of a caller, whose number may be stored in another format. Null if the text is no phone number. */
function matchCaller(text: string): Test | null {
  const digits = PHONE.test(text) ? digitsOf(text) : '';
  if (digits.length < MIN_SEARCHED_DIGITS) return null;
  // A caller's number has a country code, which stored numbers may lack.
  const isEndOfDigits = (number: string) => number.length >= MIN_STORED_DIGITS && digits.endsWith(number);
  return (company) => numbersOf(company).some((number) => number.includes(digits) || isEndOfDigits(number));
}

const MAIL_ADDRESS = /^[^\s@]+@([^\s@]+\.[^\s@]+)$/;
/** Finds the company of a sender, by its domain or its general addresses. Null if the text is no mail address. */
function matchSender(text: string): Test | null {
  const domain = MAIL_ADDRESS.exec(text)?.[1];
  if (!domain) return null;
  return ({ domain: own, email_addresses: general }) =>
    normalizeForSearch(own).replace(/^www\./, '') === domain ||
    !!general?.map(normalizeForSearch).includes(text);
}

/** Returns the companies that match the text; the same list for an empty query. */
export function applyProspectTextSearch<Companies extends readonly ProspectCompany[]>(
  companies: Companies,
  query: string,
): Companies | ProspectCompany[] {
  const text = extractAddressOrDomain(normalizeForSearch(query));
  if (!text) return companies;
  const tests = [includes(text), matchCaller(text), matchSender(text)];
  return companies.filter((company) => tests.some((test) => test?.(company)));
}
