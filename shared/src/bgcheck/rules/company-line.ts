import { toHalfWidth } from '@/design/controls/input/keyboard-type';
import { validateEmail } from '@/design/values/email-address';
import type { BackgroundCheckCompanyInput } from '../types';

/**
 * A bullet or number before an entry of a list. A number glued to what follows may be part of it: "1688.com" and
 * "3.14 GmbH" are names, "1.acme.com" is the first entry.
 */
const LIST_MARK = /^\s*(?:[-*•·]|\d+(?:[、)]|\.(?!\d|(?:com|cn|com\.cn)(?![\w.-]))))\s*/i;
/** Prices and dates, "12.50" and "2024.05.01", are none. */
const DOMAIN_PATTERN = /^(?:https?:\/\/)?(?:www\.)?[a-z\d-]+(?:\.[a-z\d-]+)*\.(?=[a-z])[a-z\d-]+(?:\/\S*)?$/i;

/** Where a company has a page among others, it is that page and not the site that tells who it is. */
const SHARED_SITE = /^(?:[\w-]+\.)?(?:facebook|instagram|linkedin|tiktok|twitter|x)\.com\/[^?#]/;

/** Whoever writes from there is not that company. */
const FREE_MAIL =
  /^(?:gmail|googlemail|hotmail|outlook|live|msn|yahoo|ymail|icloud|aol|gmx|web|mail|yandex|proton|protonmail|qq|foxmail|163|126|sina)\.(?:com?|net|de|fr|it|es|ru|me|br|in|uk|co\.\w\w|com\.\w\w)$/;

/** As mail programs copy it, "Ann Lee <ann@acme.com>": the person's name would be checked as a company. */
const RECIPIENT = /^[^<>]*<([^\s<>@]+@[^\s<>]+)>[;,]?\s*$/;

export function parseCompanyLine(line: string): BackgroundCheckCompanyInput | null {
  const written = line.replace(LIST_MARK, '').replaceAll(/\s+/g, ' ').replace(RECIPIENT, '$1').trim();
  if (!written) return null;
  // "acme。com", as an input method writes it, would be checked as the name of a company.
  const plain = toHalfWidth(written, 'email-address');
  const text = validateEmail(plain) || DOMAIN_PATTERN.test(plain) ? plain : written;
  if (validateEmail(text)) {
    const host = text.slice(text.indexOf('@') + 1).toLowerCase();
    return { company_name: FREE_MAIL.test(host) ? text.toLowerCase() : host, email: text };
  }
  if (!DOMAIN_PATTERN.test(text)) return { company_name: text };
  const address = text
    .replace(/^https?:\/\//i, '')
    .replace(/^www\./i, '')
    .toLowerCase();
  if (SHARED_SITE.test(address)) return { company_name: address.replace(/\/?(?:[?#].*)?$/, '') };
  const domain = address.replace(/\/.*/, '');
  return { company_name: domain, domain };
}
