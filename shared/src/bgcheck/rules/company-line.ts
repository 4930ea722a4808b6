import { toHalfWidth } from '@/design/controls/input/keyboard-type';
import { validateEmail } from '@/design/values/email-address';
import type { BackgroundCheckCompanyInput } from '../types';

/**
 * A bullet or number before a list item. A number without a following space may belong to the name: "1688.com" and
 * "3.14 GmbH" are names, but "1.acme.com" is a list item.
 */
const LIST_MARK = /^\s*(?:[-*•·]|\d+(?:[、)]|\.(?!\d|(?:com|cn|com\.cn)(?![\w.-]))))\s*/i;
/** The form of a web address. Does not match prices and dates such as "12.50" and "2024.05.01". */
const ADDRESS_FORM = /^(?:https?:\/\/)?(?:www\.)?[a-z\d-]+(?:\.[a-z\d-]+)*\.(?=[a-z])[a-z\d-]+(?:\/\S*)?$/i;
/** Endings of company addresses besides those of countries, which have two letters. */
const ENDINGS: ReadonlySet<string> = new Set(
  (
    'com net org info biz asia shop store online site tech group company global world trade international solutions ' +
    'industries lighting design systems energy services supply cloud club edu gov gmbh ltd xyz top vip app dev pro eco ' +
    'example'
  ).split(' '),
);
/** Whether a text is a web address. Names may have the same form: "J.Smith", "St.Gallen", "U.S.A", "E.Leclerc", "Wang.Li". */
function isAddress(text: string): boolean {
  if (!ADDRESS_FORM.test(text)) return false;
  if (/^(?:https?:|www\.)/i.test(text)) return true;
  const [ending = '', label = ''] = text.replace(/\/.*/, '').split('.').toReversed();
  // An ending in mixed case belongs to a name, as in "Wang.Li".
  const isCountry = /^(?:[a-z]{2}|[A-Z]{2})$/.test(ending) && label.length > 1;
  return isCountry || ENDINGS.has(ending.toLowerCase());
}

/** Social networks, where the page identifies the company, not the domain. */
const SHARED_SITE = /^(?:[\w-]+\.)?(?:facebook|instagram|linkedin|tiktok|twitter|x)\.com\/[^?#]/;

/** Public mail providers, whose domain does not identify the company. */
const FREE_MAIL =
  /^(?:gmail|googlemail|hotmail|outlook|live|msn|yahoo|ymail|icloud|aol|gmx|web|mail|yandex|proton|protonmail|qq|foxmail|163|126|sina)\.(?:com?|net|de|fr|it|es|ru|me|br|in|uk|co\.\w\w|com\.\w\w)$/;

export const isFreeMail = (domain: string): boolean => FREE_MAIL.test(domain.toLowerCase());

/** A recipient copied from a mail program, "Ann Lee <ann@acme.com>", of which only the address is used. */
const RECIPIENT = /^[^<>]*<([^\s<>@]+@[^\s<>]+)>[;,]?\s*$/;

/** Parses a company's name, web site or mail address. `isSite`: the text is known to be a web site. */
export function parseCompanyLine(line: string, isSite = false): BackgroundCheckCompanyInput | null {
  const entry = line.replace(LIST_MARK, '').replaceAll(/\s+/g, ' ').replace(RECIPIENT, '$1').trim();
  if (!entry) return null;
  // Input methods may write "acme。com".
  const text = toHalfWidth(entry, 'email-address');
  if (validateEmail(text)) {
    const host = text.slice(text.indexOf('@') + 1).toLowerCase();
    return { company_name: isFreeMail(host) ? text.toLowerCase() : host, email: text };
  }
  if (!(isSite ? ADDRESS_FORM.test(text) : isAddress(text))) return { company_name: entry };
  const address = text.replace(/^(?:https?:\/\/)?(?:www\.)?/i, '').toLowerCase();
  if (SHARED_SITE.test(address)) return { company_name: address.replace(/\/?(?:[?#].*)?$/, '') };
  const domain = address.replace(/\/.*/, '');
  return { company_name: domain, domain };
}
