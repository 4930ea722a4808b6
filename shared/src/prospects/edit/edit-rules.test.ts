import { expect, it, test } from 'vitest';
import { testService } from '../../../../service/testing';
import { getProspectCompaniesPage, updateProspectCompany } from '../data/calls/companies';
import type { ProspectCompany, RawContact } from '../data/company';
import { findEditErrors, validateCompanyEditDraft, validateKeyContactDrafts } from './check';
import { draftsOf, keyContactDraftFromContact, type CompanyDrafts, type CompanyField } from './draft';
import { companyEditErrorText, formErrors } from './save-errors';
import { buildCompanyEditPayload } from './payload';

const service = testService({ as: 'complete' });

const company: ProspectCompany = {
  id: 1,
  display_name: ' Acme ',
  domain: 'acme.example',
  website_url: 'unreachable',
  email_addresses: ['-', 'old'],
  key_words: ['lamps, indoor', 'wholesale'],
  linkedin: '@acme',
  key_contact: [{ contact_uid: 'a', name: 'Ann', email: '-', linkedin: 'ann' }],
};
const first = draftsOf(company);
const typed = (part: Partial<Record<CompanyField, string>>): CompanyDrafts => ({
  ...first,
  company: { ...first.company, ...part },
});

it.each([
  ['website', 'acme', '官网要填完整域名，例如 www.acme.com'],
  ['website', 'acme.', '官网要填完整域名，例如 www.acme.com'],
  ['website', 'https://', '官网格式不对，检查一下域名'],
  ['website', 'acme .com', '官网地址里不能有空格'],
  ['website', 'HTTPS://me@WWW.Acme.com:8080/a/', undefined],
  ['whatsapp', '12345', 'WhatsApp 填号码或 wa.me 链接'],
  ['whatsapp', '+1 (415) 555-2671', undefined],
  ['whatsapp', 'https://wa.me/12345', 'WhatsApp 填号码或 wa.me 链接'],
  ['whatsapp', 'https://wa.me/123456', undefined],
  ['whatsapp', 'https://acme.com/1234567', 'WhatsApp 填号码或 wa.me 链接'],
  ['facebook', 'https://.com', 'Facebook 要填完整链接（https:// 开头）'],
  ['instagram', 'https://a.b', undefined],
  ['display_name', ' ', '公司名称不能为空'],
  ['display_name', 'x'.repeat(501), '公司名称最多 500 个字'],
] as const)('%s "%s": %s', (field, text, message) =>
  expect(
    validateCompanyEditDraft(typed({ linkedin: '', email_addresses: '', [field]: text }).company),
  ).toEqual(message ? { [field]: message } : {}),
);

it('rejects a channel that an earlier contact has', () => {
  const people: RawContact[] = [
    {
      contact_uid: 'a',
      email: 'Ann@a.example',
      linkedin: 'https://l.example/ann',
      whatsapp: '+1 415 555 2671',
    },
    {
      contact_uid: 'b',
      email: 'ann@A.example',
      linkedin: 'https://l.example/Ann/',
      whatsapp: 'https://wa.me/14155552671',
    },
    { contact_uid: 'c', title: 'Buyer', phone: '1' },
  ];
  expect(validateKeyContactDrafts(people.map(keyContactDraftFromContact))).toEqual({
    'contacts.b.email': '这个邮箱在别的联系人上已经用过',
    'contacts.b.linkedin': '这个 LinkedIn 在别的联系人上已经用过',
    'contacts.b.whatsapp': '这个 WhatsApp 在别的联系人上已经用过',
    'contacts.c.name': '至少填姓名或邮箱',
  });
});

it('accepts invalid stored values until they are changed, but never a missing name', () => {
  expect(findEditErrors(first, typed({ email_addresses: 'new@a.example, old', location: 'Köln' }))).toEqual(
    {},
  );
  expect(findEditErrors(first, typed({ email_addresses: 'older', linkedin: '@acm' }))).toEqual({
    'email_addresses.0': '邮箱格式不对',
    linkedin: 'LinkedIn 要填完整链接（https:// 开头）',
  });
  const nameless = draftsOf({ id: 1 });
  expect(findEditErrors(nameless, nameless)).toEqual({ display_name: '公司名称不能为空' });
});

it.each([
  ['new, lamps, indoor， wholesale', ['new', 'lamps, indoor', 'wholesale']],
  ['new, wholesale', ['new', 'wholesale']],
])('keeps stored list entries that contain a comma: %s', (text, key_words) =>
  expect(buildCompanyEditPayload({ first, now: typed({ key_words: text }) }, company)).toEqual({ key_words }),
);

it.each([
  ['奥地利', 'AT'],
  ['south africa', 'ZA'],
  ['UK', 'GB'],
  ['Turkey', 'TR'],
  ['Hong Kong', 'HK'],
  ['U.S.A.', 'US'],
  ['阿拉伯联合酋长国', 'AE'],
  ['at', 'at'],
  ['华东', '华东'],
])('stores the country "%s" as %s', (country_code, stored) =>
  expect(buildCompanyEditPayload({ first, now: typed({ country_code }) }, company)).toEqual({
    country_code: stored,
  }),
);

it('a changed list keeps entries found meanwhile and drops those the user removed', () => {
  const newest = { ...company, email_addresses: ['-', 'old', 'found@a.example'] };
  expect(
    buildCompanyEditPayload({ first, now: typed({ email_addresses: 'new@a.example' }) }, newest),
  ).toEqual({
    email_addresses: ['new@a.example', 'found@a.example'],
  });
});

type Contacts = CompanyDrafts['contacts'];
const sentContacts = (initial: Contacts, current: Contacts, key_contact: RawContact[]) =>
  buildCompanyEditPayload(
    { first: { ...first, contacts: initial }, now: { ...first, contacts: current } },
    { ...company, key_contact },
  )?.key_contact;

test('only changes what the user edited and keeps contacts found meanwhile', () => {
  const drafted = ['Ann', 'Bob', 'Cem'].map((name, index) => ({
    contact_uid: `u${index}`,
    name,
    email: '-',
  }));
  const [ann, bob, cem] = drafted.map(keyContactDraftFromContact) as [never, never, never];
  const all = [ann, bob, cem];
  const newest: RawContact[] = [
    { contact_uid: 'u9', name: 'New' },
    { contact_uid: 'u2', name: 'Cem', email: '-', phone: '+90 1' },
    { contact_uid: 'u0', full_name: 'Ann', email: 'ann@a.example' },
    { contact_uid: 'u1', name: 'Bob' },
  ];
  expect(sentContacts(all, all, newest)).toBeUndefined();
  const added = { ...keyContactDraftFromContact({ name: 'Eve' }, 9), clientKey: 'new-1' };
  const sent = sentContacts(all, [{ ...(ann as object), title: 'CEO ' } as never, cem, added], newest);
  expect(
    sent?.map((person) => [person.contact_uid, person.name, person.title, person.email, person.phone]),
  ).toEqual([
    ['u0', 'Ann', 'CEO', 'ann@a.example', ''],
    ['u2', 'Cem', '', '-', '+90 1'],
    [undefined, 'Eve', '', '', ''],
    ['u9', 'New', '', '', ''],
  ]);
  // Another user removed Ann: she is only added again if this user changed her.
  const left = newest.slice(0, 2);
  expect(sentContacts(all, [ann, cem], left)?.map(({ name }) => name)).toEqual(['Cem', 'New']);
  expect(
    sentContacts(all, [{ ...(ann as object), title: 'CEO' } as never, cem], left)?.[0]?.contact_uid,
  ).toBeUndefined();
});

it('removes the right one of two contacts with the same name and no id', () => {
  const namesakes: RawContact[] = ['Purchasing', 'Sales'].map((title) => ({ name: 'Li Wei', title }));
  const drafts = namesakes.map(keyContactDraftFromContact);
  expect(sentContacts(drafts, drafts.slice(0, 1), namesakes)).toMatchObject([{ title: 'Purchasing' }]);
});

test('opens every company without errors and changes only the edited fields', async () => {
  const { data } = await getProspectCompaniesPage({ page: 1, page_size: 200 });
  const { companies } = data as { companies: ProspectCompany[] };
  const odd = companies.filter(({ id }) => id > 9000);
  expect(odd.length).toBeGreaterThan(15);
  for (const known of odd) {
    const drafts = draftsOf(known);
    expect(findEditErrors(drafts, drafts)).toEqual({});
    expect(buildCompanyEditPayload({ first: drafts, now: drafts }, known)).toBeUndefined();
    const contacts = drafts.contacts.map((draft, index) => (index ? draft : { ...draft, title: 'CEO' }));
    const current = { company: { ...drafts.company, location: 'Köln', website: 'new.example' }, contacts };
    const answer = await updateProspectCompany(
      known.id,
      buildCompanyEditPayload({ first: drafts, now: current }, known)!,
      () => false,
    );
    const people = known.key_contact?.map((person, index) => (index ? person : { ...person, title: 'CEO' }));
    const { updated_at: _now, ...rest } = known;
    expect(answer.data).toMatchObject({
      ...rest,
      location: 'Köln',
      website_url: 'new.example',
      domain: 'new.example',
      key_contact: people,
    });
  }
  expect(service.requests.length).toBeGreaterThan(odd.length);
});

it('shows why saving failed, at the field that the service names', () => {
  expect([
    companyEditErrorText(404, true),
    companyEditErrorText(400, true),
    companyEditErrorText(400, false),
    companyEditErrorText(0, false, 'x'),
    companyEditErrorText(500, false, '稍等'),
    companyEditErrorText(500, false),
  ]).toEqual([
    '这条潜客不存在或没有权限编辑',
    '有字段没填对，检查标红的地方再保存',
    '保存没通过校验，检查一下填写的内容',
    '网络不太好，这次没保存，再试一次',
    '稍等',
    '保存失败，请稍后重试',
  ]);
  expect(formErrors({ website_url: 'a', key_contact: 'b', other: 'c' })).toEqual({
    website: 'a',
    contacts: 'b',
    other: 'c',
  });
});
