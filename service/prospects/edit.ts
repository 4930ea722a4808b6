import { HttpError, type Call, type World } from '../core';
import { EMPTY_CONTACT, type KeyContact, type ProspectCompany } from './records';
import { detailedCompany } from './response-bodies';
import { companyOf } from './visible-companies';

type Fields = Record<string, unknown>;
interface FieldError {
  field: string;
  message: string;
}

const TEXTS = ['prospect_type', 'country_code', 'employees', 'industry', 'location', 'phone'] as const;
/** Empty values of these are stored as null. */
const CHANNELS = ['facebook', 'linkedin', 'twitter', 'instagram', 'crunchbase', 'whatsapp'] as const;
const MAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;

const trimmedText = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
const textsOf = (value: unknown) => (Array.isArray(value) ? value.map(trimmedText).filter(Boolean) : []);
const peopleOf = (value: unknown) => (Array.isArray(value) ? (value as Fields[]) : []);

const isInvalid = (mail: string, known: readonly string[]) =>
  mail && !MAIL.test(mail) && !known.includes(mail);

/** Validates the edited fields. Values that were already stored before the edit are accepted. */
function validate(company: ProspectCompany, fields: Fields): FieldError[] {
  const errors: FieldError[] = [];
  const addError = (field: string, message: string) => errors.push({ field, message });
  const name = 'display_name' in fields ? trimmedText(fields['display_name']) : company.display_name;
  if (!name) addError('display_name', '请填写公司名称');
  if (name.length > 500) addError('display_name', '公司名称太长');
  const site = trimmedText(fields['website_url']);
  if (site && site !== company.website_url && !/^(https?:\/\/)?[^\s/.]+(\.[^\s/.]+)+/i.test(site))
    addError('website_url', '官网格式不对，检查一下域名');
  for (const [index, mail] of textsOf(fields['email_addresses']).entries())
    if (isInvalid(mail, company.email_addresses)) addError(`email_addresses.${index}`, '邮箱格式不对');
  const storedAddresses = company.key_contact.map(({ email }) => email);
  for (const person of peopleOf(fields['key_contact']))
    if (isInvalid(trimmedText(person['email']), storedAddresses))
      addError(`contacts.${trimmedText(person['contact_uid'])}.email`, '邮箱格式不对');
  return errors;
}

/**
 * Merges the edited contacts with the stored ones. Fields that the form does not send are kept. What is known about an
 * address or a number, such as its verification, is kept only while it stays the same.
 */
function mergePeople(world: World, known: readonly KeyContact[], sent: readonly Fields[]): KeyContact[] {
  return sent.map((fields) => {
    const stored = known.find(({ contact_uid }) => contact_uid === fields['contact_uid']);
    const valueOf = (name: keyof KeyContact) =>
      name in fields ? trimmedText(fields[name]) : trimmedText(stored?.[name]);
    const person: KeyContact = {
      ...(stored ?? { ...EMPTY_CONTACT, contact_uid: `u${world.nextId('contact')}` }),
      name: valueOf('name'),
      title: valueOf('title'),
      linkedin: valueOf('linkedin') || null,
      email: valueOf('email'),
      phone: valueOf('phone') || null,
      whatsapp: valueOf('whatsapp') || null,
    };
    const isNew = (name: 'email' | 'phone' | 'whatsapp') => (person[name] ?? '') !== (stored?.[name] ?? '');
    if (isNew('email')) {
      person.email_status = 'unknown';
      delete person.email_verified_at;
    }
    if (isNew('phone')) {
      person.phone_raw = person.phone ?? '';
      delete person.phone_revealed_at;
    }
    if (isNew('phone') || isNew('whatsapp')) {
      delete person.whatsapp_status;
      delete person.whatsapp_checked_at;
    }
    return person;
  });
}

/** Changes only the fields that were sent. */
export function editCompany(call: Call) {
  const company = companyOf(call);
  const fields = (call.body['fields'] ?? {}) as Fields;
  const errors = validate(company, fields);
  if (errors.length) throw new HttpError(400, '有几处内容需要修改', 400, { fields: errors });
  if ('display_name' in fields) company.display_name = trimmedText(fields['display_name']);
  for (const name of TEXTS) if (name in fields) company[name] = trimmedText(fields[name]);
  for (const name of CHANNELS) if (name in fields) company[name] = trimmedText(fields[name]) || null;
  if ('website_url' in fields) {
    company.website_url = trimmedText(fields['website_url']);
    company.domain = company.website_url.replace(/^https?:\/\/(www\.)?|\/.*$/gi, '');
  }
  if ('email_addresses' in fields) company.email_addresses = textsOf(fields['email_addresses']);
  if ('key_words' in fields) company.key_words = [...new Set(textsOf(fields['key_words']))];
  if (Array.isArray(fields['key_contact']))
    company.key_contact = mergePeople(call.world, company.key_contact, peopleOf(fields['key_contact']));
  company.updated_at = call.world.time();
  return { data: detailedCompany(call.world, company) };
}
