import { expect, it, test } from 'vitest';
import { normalizeCompanyKeyContact, normalizeCompanyKeyContactList } from '../data/key-contact';
import { contactChannelErrorText, contactWhatsappState } from './contact-channels';
import { formatPhoneForDisplay } from './phone';

const ann = { name: 'Ann' };

test.each([
  [
    { name: ' ', full_name: ' Ann Lee ' },
    { name: 'Ann Lee', title: '未找到职位信息', email: '' },
  ],
  [{ ...ann, title: '  ', role: 'Buyer' }, { title: 'Buyer' }],
  [{ ...ann, email_status: 'VALID' }, { email_status: 'unknown' }],
  [
    { ...ann, email_locked: 'true', has_email: 0 },
    { email_locked: false, has_email: undefined },
  ],
  [
    { ...ann, whatsapp: ' ', phone: ' 1 ' },
    { whatsapp: undefined, phone: '1' },
  ],
])('parses the contact %j', (raw, expected) =>
  expect(normalizeCompanyKeyContact(raw)).toMatchObject(expected),
);

test('uses the address as a missing name; drops contacts with neither', () => {
  const people = [{ email: 'a@b.c' }, { email: '-', phone: '1' }, [ann], null, ann];
  expect(normalizeCompanyKeyContactList(people)).toMatchObject([{ name: 'a@b.c', email: 'a@b.c' }, ann]);
  expect(normalizeCompanyKeyContactList(ann)).toEqual([]);
});

it.each([
  ['1 415 555 2671', '+1 (415) 555-2671'],
  ['8613800138000', '+86 138 0013 8000'],
  ['+44 7911123456', '+44 7911 123456'],
  ['33123456789', '+33 123 456 789'],
  ['+7 4951234567', '+7 495 123 4567'],
  ['+852 2123 4567', '+852 212 345 67'],
  ['1234567', '+1 234 567'],
  // A mobile number without a country code is read as a foreign one.
  ['13800138000', '+1 (380) 013-8000'],
  ['0049 30 1234567', '0049 30 1234567'],
  [' 123456 ', '123456'],
  [undefined, ''],
])('formats the number %s as %s', (phone, shown) => expect(formatPhoneForDisplay(phone)).toBe(shown));

test('shows its own text for each refusal code', () => {
  expect(contactChannelErrorText(40001, 'no points')).toBe('小鱼干不足，充值后再获取手机号');
  expect(contactChannelErrorText(1, '服务说的话')).toBe('服务说的话');
  expect(['true', false].map(contactWhatsappState)).toEqual(['unknown', 'not_registered']);
});
