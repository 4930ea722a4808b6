import { validateEmail } from '@/design/values/email-address';
import {
  CONTACT_FIELDS,
  parseListInput,
  type CompanyDrafts,
  type CompanyEditDraft,
  type KeyContactDraft,
} from './draft';

/**
 * Error messages by field: "website", "email_addresses.1", "contacts.{clientKey}.email", or "contacts" for the whole
 * list.
 */
export type EditErrors = Readonly<Record<string, string>>;

export const COMPANY_EDIT_MAX_CONTACTS = 50;
const COMPANY_EDIT_NAME_MAX = 500;
const MALFORMED_EMAIL = '邮箱格式不对';
const MALFORMED_WHATSAPP = 'WhatsApp 填号码或 wa.me 链接';

const HTTP_SCHEME = /^https?:\/\//i;
const isHttpUrl = (address: string): boolean => /^https?:\/\/[^\s.]\S*\.\S*$/i.test(address);

/** Accepts a number or a wa.me link. */
const isWhatsappValue = (value: string): boolean =>
  HTTP_SCHEME.test(value) ? /^https?:\/\/wa\.me\/\d{6,}$/i.test(value) : value.replace(/\D/g, '').length >= 7;

/** Returns the error of a website address, if any. */
function normalizeWebsiteAddress(typed: string): string | undefined {
  const address = typed.trim();
  if (/\s/.test(address)) return '官网地址里不能有空格';
  const authority = address.replace(HTTP_SCHEME, '').replace(/[/?#].*$/, '');
  if (!authority) return '官网格式不对，检查一下域名';
  const host = authority.replace(/^.*@/, '').replace(/:.*$/, '');
  return /^[^.].*\..*[^.]$/.test(host) ? undefined : '官网要填完整域名，例如 www.acme.com';
}

export function validateCompanyEditDraft(draft: CompanyEditDraft): EditErrors {
  const errors: Record<string, string> = {};
  const name = draft.display_name.trim();
  if (!name) errors['display_name'] = '公司名称不能为空';
  else if (name.length > COMPANY_EDIT_NAME_MAX)
    errors['display_name'] = `公司名称最多 ${COMPANY_EDIT_NAME_MAX} 个字`;
  const site = draft.website.trim() ? normalizeWebsiteAddress(draft.website) : undefined;
  if (site) errors['website'] = site;
  for (const [index, email] of parseListInput(draft.email_addresses).entries())
    if (!validateEmail(email)) errors[`email_addresses.${index}`] = MALFORMED_EMAIL;
  const pages = { facebook: 'Facebook', linkedin: 'LinkedIn', instagram: 'Instagram' } as const;
  for (const [field, platform] of Object.entries(pages)) {
    const page = draft[field as keyof typeof pages].trim();
    if (page && !isHttpUrl(page)) errors[field] = `${platform} 要填完整链接（https:// 开头）`;
  }
  const whatsapp = draft.whatsapp.trim();
  if (whatsapp && !isWhatsappValue(whatsapp)) errors['whatsapp'] = MALFORMED_WHATSAPP;
  return errors;
}

/** Channels that must be unique among contacts; values are compared after `normalize`. */
const CHANNELS = [
  {
    field: 'email',
    name: '邮箱',
    isValid: validateEmail,
    malformed: MALFORMED_EMAIL,
    normalize: (value: string) => value.toLowerCase(),
  },
  {
    field: 'linkedin',
    name: ' LinkedIn ',
    isValid: isHttpUrl,
    malformed: 'LinkedIn 要填完整链接（https:// 开头）',
    normalize: (value: string) => value.toLowerCase().replace(/\/+$/, ''),
  },
  {
    field: 'whatsapp',
    name: ' WhatsApp ',
    isValid: isWhatsappValue,
    malformed: MALFORMED_WHATSAPP,
    normalize: (value: string) => value.replace(/\D/g, ''),
  },
] as const;

export function validateKeyContactDrafts(drafts: readonly KeyContactDraft[]): EditErrors {
  const errors: Record<string, string> = {};
  if (drafts.length > COMPANY_EDIT_MAX_CONTACTS)
    errors['contacts'] = `最多 ${COMPANY_EDIT_MAX_CONTACTS} 个联系人`;
  const used = new Set<string>();
  for (const draft of drafts) {
    const keyPrefix = `contacts.${draft.clientKey}`;
    if (!draft.name.trim() && !draft.email.trim()) errors[`${keyPrefix}.name`] = '至少填姓名或邮箱';
    for (const { field, name, isValid, malformed, normalize } of CHANNELS) {
      const value = draft[field].trim();
      if (!value) continue;
      const usedKey = `${field} ${normalize(value)}`;
      if (!isValid(value)) errors[`${keyPrefix}.${field}`] = malformed;
      else if (used.has(usedKey)) errors[`${keyPrefix}.${field}`] = `这个${name}在别的联系人上已经用过`;
      else used.add(usedKey);
    }
  }
  return errors;
}

const allErrors = ({ company, contacts }: CompanyDrafts): EditErrors => ({
  ...validateCompanyEditDraft(company),
  ...validateKeyContactDrafts(contacts),
});

/** The texts of all fields, by the keys of `EditErrors`. */
export const fieldTexts = ({ company, contacts }: CompanyDrafts): Readonly<Record<string, string>> => ({
  ...company,
  ...Object.fromEntries(
    contacts.flatMap((draft) =>
      CONTACT_FIELDS.map((field) => [`contacts.${draft.clientKey}.${field}`, draft[field]]),
    ),
  ),
});

/**
 * Returns the errors that prevent saving: those of the company's name and of changed fields. Other invalid stored values may
 * stay.
 */
export function findEditErrors(initial: CompanyDrafts, current: CompanyDrafts): EditErrors {
  const initialErrors = allErrors(initial);
  const initialTexts = fieldTexts(initial);
  const currentTexts = fieldTexts(current);
  const initialEmails = new Set(parseListInput(initial.company.email_addresses));
  const currentEmails = parseListInput(current.company.email_addresses);
  const mayStay = (key: string, message: string): boolean => {
    if (key === 'display_name') return false;
    // An address can have another position than before, so the errors' keys cannot be compared.
    const [, position] = /^email_addresses\.(\d+)$/.exec(key) ?? [];
    if (position !== undefined) return initialEmails.has(currentEmails[Number(position)] ?? '');
    return initialErrors[key] === message && initialTexts[key] === currentTexts[key];
  };
  const errors = Object.entries(allErrors(current));
  return Object.fromEntries(errors.filter(([key, message]) => !mayStay(key, message)));
}
